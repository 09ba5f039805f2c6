#pragma once

#include "core/Port.h"

#include <functional>
#include <string>

namespace brigade
{

/// The dialog that works before the scripts run.
class StartupDialog : public Port<StartupDialog>
{
public:
    struct Choice
    {
        std::string key; ///< of the button's text
        std::function<void()> action;
    };

    virtual void Open(const std::string& /*title*/, Choice /*cancel*/, Choice /*confirm*/) {}
};

} // namespace brigade
