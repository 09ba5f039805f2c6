#pragma once

#include "framework/scene/ComponentSingleton.h"
#include "platform/render/Camera.h"
#include "platform/scene/Transform.h"
#include "platform/ui/Image.h"

namespace brigade
{

/// The root of all UI: its layers and its camera. A layer that the root's model lacks is null, and what is added to it
/// becomes a root of the scene.
class UIManager : public PersistentComponentSingleton<UIManager>
{
public:
    Handle<Transform> fps; ///< the frame-rate display
    Handle<Image> debugBG;

    Transform* NormalCanvas() { return Layer(mNormal, "NormalCanvas/Rect"); }
    Transform* BGCanvas() { return Layer(mBackground, "NormalCanvas/BG"); }
    Transform* PopUpCanvas() { return Layer(mPopUp, "PopUpCanvas/PopUp"); }
    Transform* Invite() { return Layer(mInvite, "PopUpCanvas/Invite"); }
    Transform* TipsCanvas() { return Layer(mTips, "TipsCanvas/Tips"); }
    Transform* LoadingCanvas() { return Layer(mLoading, "LoadingCanvas/Loading"); }
    Camera* NormalCanvasCamera();

    // Each puts an element on a layer, with its local placement and a canvas of its own.
    void AddNormal(Transform* child) { AddTo(NormalCanvas(), child); }
    void AddBG(Transform* child) { AddTo(BGCanvas(), child); }
    void AddPopUp(Transform* child) { AddTo(PopUpCanvas(), child); }
    void AddInvite(Transform* child) { AddTo(Invite(), child); }
    void AddTips(Transform* child) { AddTo(TipsCanvas(), child); }
    void AddLoading(Transform* child) { AddTo(LoadingCanvas(), child); }

    /// Gives an element a canvas and a raycaster, unless it has a canvas. The sorting order is not applied.
    void AddCanvas(Transform* child, int sort);

    /// Destroys the pop-ups.
    void Clear() override;

    void ShowFPS(bool show);
    void ShowDebugBG(bool show);

protected:
    void Describe(Fields& fields) override;
    void Awake() override { Object().KeepAcrossScenes(); }

private:
    Transform* Layer(Handle<Transform>& cache, std::string_view path);
    void AddTo(Transform* layer, Transform* child);

    Handle<Transform> mNormal, mBackground, mPopUp, mInvite, mTips, mLoading, mCamera;
};

} // namespace brigade
