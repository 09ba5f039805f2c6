/*
 * Formats the three components in order as one bracketed, comma-separated text.
 */
#include "frontend/widgets/SerializableVector3.h"

#include <fmt/core.h>

namespace brigade
{

std::string SerializableVector3::ToString() const
{
    return fmt::format("[{0}, {1}, {2}]", x, y, z);
}

} // namespace brigade
