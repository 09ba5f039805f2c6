#pragma once

#include "core/Debugger.h"
#include "platform/scene/Handle.h"
#include "platform/scene/Transform.h"

#include <functional>
#include <string>
#include <string_view>

namespace brigade
{

/// Base of a manager that takes part in the frames without being a component.
class ManagerBase
{
public:
    virtual ~ManagerBase() = default;

    Handle<Transform> Root; ///< what the manager hangs its objects under
    bool NeedUpdate = false;
    bool IsDebugLog = false;

    virtual void CreateEx() {}
    virtual void StartEx() {}
    virtual void PhysicsTickEx() {} ///< every fixed step
    virtual void FrameEx() {}       ///< every frame
    virtual void LateFrameEx() {}   ///< every frame, after all updates
    virtual void DestroyEx() {}

    /// Writes a yellow line while IsDebugLog is on, or when forced.
    void DebugLog(std::string_view message, bool force) const
    {
        if (IsDebugLog || force)
            Debugger::Log("<color=yellow>{0}</color>", message);
    }

    /// Tells all managers how to find the path of a resource id.
    static void SetGetResourcePath(std::function<std::string(int)> find) { GetResourcePath = std::move(find); }

protected:
    static inline std::function<std::string(int)> GetResourcePath;
};

} // namespace brigade
