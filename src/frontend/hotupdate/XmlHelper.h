#pragma once

#include "frontend/hotupdate/BundleIndex.h"

#include <optional>
#include <string>
#include <string_view>

namespace brigade
{

/// Reads and writes the text of a bundle list, which is JSON.
class XmlHelper
{
public:
    /// Nothing for an empty text, and for one with any fault, which is logged.
    static std::optional<BundleIndex> DocToList(std::string_view text);

    static std::string ListToJson(const BundleIndex& index);

    /// Whether a file belongs in a published list.
    static bool IsValidFile(const std::string& path);
};

} // namespace brigade
