/*
 * Finds the layers of the UI root by path and places elements on them. The adding methods get
 * their layer from Layer, then AddTo reparents the element and gives it a canvas if it has none.
 * Clear empties the pop-up layer alone.
 */
#include "frontend/ui/UIManager.h"

#include "framework/resources/ResManager.h"
#include "platform/scene/Fields.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/GraphicRaycaster.h"

namespace brigade
{

void UIManager::Describe(Fields& fields)
{
    fields("fps", fps);
    fields("debugBG", debugBG);
}

// While the handle is empty, each call searches again, so a layer that appears later is still
// found.
Transform* UIManager::Layer(Handle<Transform>& cache, std::string_view path)
{
    if (!cache)
        cache = GetTransform().Find(path);
    return cache.Get();
}

Camera* UIManager::NormalCanvasCamera()
{
    const Transform* const node = Layer(mCamera, "UICamera");
    return node ? node->GetComponent<Camera>() : nullptr;
}

void UIManager::AddTo(Transform* layer, Transform* child)
{
    if (!child)
        return;
    child->SetParent(layer, false);
    AddCanvas(child, 0);
}

void UIManager::AddCanvas(Transform* child, int /*sort*/)
{
    if (!child || child->GetComponent<Canvas>())
        return;
    // The canvas may replace the transform.
    SceneObject& object = child->Object();
    object.AddComponent<Canvas>();
    object.AddComponent<GraphicRaycaster>();
}

// Counts down so that the indexes still to be visited stay valid if a child leaves the layer at
// once.
void UIManager::Clear()
{
    if (const Transform* const layer = PopUpCanvas())
        for (int i = layer->ChildCount() - 1; i >= 0; --i)
            ResManager::Destroy(Handle<SceneObject>(layer->GetChild(i)->Object()));
}

void UIManager::ShowFPS(bool show)
{
    if (fps)
        fps->Object().SetActive(show);
}

void UIManager::ShowDebugBG(bool show)
{
    if (debugBG)
        debugBG->Object().SetActive(show);
}

} // namespace brigade
