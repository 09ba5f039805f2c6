#pragma once

#include "platform/render/Camera.h"
#include "platform/render/RenderTexture.h"
#include "platform/ui/RawImage.h"

#include <memory>

namespace brigade
{

/// A stage far below the scene, whose camera draws one model, and perhaps an effect, into a texture for the UI.
class RTRoot : public Component
{
public:
    Handle<Camera> cam; ///< by default the first at or below its object

    void SetRenderTexture(int width, int height);

    /// Moves to a spot of its own, and has the camera draw into the texture: without one, into 1024 x 1024.
    void SetIndex(int index);

    /// Takes a model onto the stage, scaled and turned by so many degrees, after handing back the one before.
    void SetHeroModel(SceneObject* obj, float scale, int rotation, RawImage* rawImage);
    void SetEffObj(SceneObject* obj, float scale, int rotation) { Take(mEffect, obj, scale, rotation); }

    /// Switches camera and image off, lets go of the texture, and returns the objects to their former parents, scaled
    /// and turned as they came: they may be shown again.
    void Release();

protected:
    void Describe(Fields& fields) override;
    void Awake() override;
    void OnDestroy() override { Release(); }

private:
    struct Guest
    {
        Handle<SceneObject> object;
        Handle<Transform> formerParent;
        Vector3 formerScale{};
        Quaternion formerRotation{};
    };

    void Take(Guest& guest, SceneObject* object, float scale, int rotation);
    void HandBack(Guest& guest);

    std::shared_ptr<RenderTexture> mTarget;
    Handle<RawImage> mImage;
    Guest mHero, mEffect;
};

} // namespace brigade
