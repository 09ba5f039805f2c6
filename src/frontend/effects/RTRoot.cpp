/*
 * Borrows objects from elsewhere in the scene, shows them before a camera of its own and gives
 * them back. The expected order is SetRenderTexture if a size is wanted, then SetIndex, which
 * connects the camera, then SetHeroModel, which connects the image. Take and HandBack treat hero
 * and effect alike, and Release undoes it all.
 */
#include "frontend/effects/RTRoot.h"

#include "frontend/effects/UFow.h"
#include "platform/scene/Fields.h"
#include "platform/scene/VectorMath.h"

#include <utility>

namespace brigade
{

void RTRoot::Describe(Fields& fields)
{
    fields("cam", cam);
}

void RTRoot::Awake()
{
    // A camera set in the fields wins over the search.
    if (const auto cameras = Object().GetComponentsInChildren<Camera>(true); !cam && !cameras.empty())
        cam = cameras[0];
}

void RTRoot::SetRenderTexture(int width, int height)
{
    // Only stores the target; the camera gets it in SetIndex and the image in SetHeroModel.
    mTarget = RenderTexture::GetTemporary(width, height);
}

void RTRoot::SetIndex(int index)
{
    if (!mTarget)
        SetRenderTexture(1024, 1024);
    // Stages stand 10 units apart, so they do not share a spot: index 3 is at (30, -100, 0).
    GetTransform().SetPosition({10 * static_cast<float>(index), -100, 0});
    if (cam)
        cam->targetTexture = mTarget;
}

void RTRoot::SetHeroModel(SceneObject* obj, float scale, int rotation, RawImage* rawImage)
{
    Take(mHero, obj, scale, rotation);
    if (cam)
        cam->SetEnabled(true);
    // Without an image the model alone changes, and the image from before goes on showing the
    // texture.
    if (!rawImage)
        return;
    mImage = rawImage;
    rawImage->texture = mTarget;
    rawImage->SetEnabled(true);
    if (UFow* const depth = GetComponent<UFow>())
        depth->m_DepthTexture = mTarget;
}

void RTRoot::Take(Guest& guest, SceneObject* object, float scale, int rotation)
{
    // Comes first so that showing the same object again does not add up: at scale 2 and a factor
    // of 1.5 it becomes 3, is reset to 2, and becomes 3 again.
    HandBack(guest);
    if (!object)
        return;
    Transform& node = object->GetTransform();
    // Recorded before the changes below, since HandBack restores from it.
    guest = {object, node.Parent(), node.LocalScale(), node.LocalRotation()};
    node.SetLocalScale(node.LocalScale() * scale);
    node.SetLocalPosition({0, -0.6f, 0});
    node.SetLocalRotation(node.LocalRotation() * FromEuler({0, static_cast<float>(rotation), 0}));
    node.SetParent(&GetTransform(), false);
}

void RTRoot::HandBack(Guest& guest)
{
    // One that has gone elsewhere meanwhile, into its pool perhaps, is no longer ours to move.
    const auto [object, formerParent, formerScale, formerRotation] = std::exchange(guest, {});
    if (!object || object->GetTransform().Parent() != &GetTransform())
        return;
    Transform& node = object->GetTransform();
    node.SetParent(formerParent.Get(), false);
    node.SetLocalScale(formerScale);
    node.SetLocalRotation(formerRotation);
}

// May run twice, as when a released stage is later destroyed: image and guests are exchanged for
// empty ones, so the second run finds nothing to return.
void RTRoot::Release()
{
    if (cam)
    {
        cam->SetEnabled(false);
        cam->targetTexture = nullptr;
    }
    // Another stage may have taken the image over.
    if (const auto image = std::exchange(mImage, nullptr); image && image->texture == mTarget)
    {
        image->SetEnabled(false);
        image->texture = nullptr;
    }
    // Only now, because the check above compares the image's texture with it.
    mTarget = nullptr;
    if (UFow* const depth = GetComponent<UFow>())
        depth->m_DepthTexture = nullptr;
    HandBack(mHero);
    HandBack(mEffect);
}

} // namespace brigade
