#pragma once

#include "core/Port.h"
#include "fixedpoint/EngineVectors.h"

namespace brigade
{

/// The camera control of the battle's view, if there is one.
class BattleCamera : public Port<BattleCamera>
{
public:
    /// Takes the number of a CameraMode.
    virtual void SetMode(int /*mode*/) {}

    /// Whether the player may zoom.
    virtual bool CameraPinch() { return false; }
    virtual void SetCameraHeight(float /*change*/) {}

    virtual void StartDrag() {}
    virtual void Drag(Vector2 /*distance*/) {}
    virtual void EndDrag() {}
};

} // namespace brigade
