#pragma once

#include "fixedpoint/EngineVectors.h"

#include <fmt/core.h>
#include <string>

namespace brigade
{

/// A vector as it is stored.
struct SerializableVector3 : Vector3
{
    SerializableVector3(Vector3 vector = {}) : Vector3(vector) {}

    std::string ToString() const { return fmt::format("[{0}, {1}, {2}]", x, y, z); }
};

} // namespace brigade
