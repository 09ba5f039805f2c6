#pragma once

#include "core/Port.h"
#include "fixedpoint/EngineVectors.h"

namespace brigade
{

class SceneObject;

/// Hit tests through the UI camera.
class UiPicking : public Port<UiPicking>
{
public:
    /// The object that a ray through a screen position hits within a distance; null when there is none.
    virtual SceneObject* HitFromUiCamera(Vector3 /*screenPosition*/, float /*distance*/) { return nullptr; }
};

} // namespace brigade
