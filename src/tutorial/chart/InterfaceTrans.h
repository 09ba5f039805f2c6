#pragma once

#include "tutorial/chart/CommonInterface.h"

#include <span>
#include <string_view>

namespace brigade
{

/// The registry of all that charts can call. The table is tutorial/InterfaceList.cpp.
struct InterfaceTrans
{
    /// The actions, the conditions and the demonstration functions, in this order.
    static std::span<const CommonInterface> InterfaceList();

    /// Names are compared exactly. Null, with an error line, for an unknown group or name.
    static const CommonInterface* GetFunction(std::string_view group, std::string_view name);
};

} // namespace brigade
