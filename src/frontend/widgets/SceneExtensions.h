#pragma once

#include "platform/scene/SceneObject.h"
#include "platform/scene/Transform.h"

#include <string>

namespace brigade
{

class SceneExtensions
{
public:
    /// The names from the root down, each after a slash: "/Canvas/Panel/Button".
    static std::string GetPath(const Transform* current)
    {
        return current ? GetPath(current->Parent()) + "/" + current->Object().Name() : std::string();
    }
};

} // namespace brigade
