#pragma once

#include "fixedpoint/EngineVectors.h"

#include <string>

namespace brigade
{

/// A vector as it is stored.
struct SerializableVector3 : Vector3
{
    SerializableVector3(Vector3 vector = {}) : Vector3(vector) {}

    std::string ToString() const;
};

} // namespace brigade
