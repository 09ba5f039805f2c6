/*
 * Holds a screen's object, view and canvas behind handles. Init adopts the object first and then
 * adds and connects the view, so ChangeStage and SetActive do nothing before that, nor after
 * DoClose has emptied their handles.
 */
#include "frontend/ui/BaseController.h"

#include "core/Debugger.h"
#include "framework/resources/PackagedResources.h"
#include "framework/resources/ResManager.h"
#include "frontend/ui/UIManager.h"
#include "platform/ui/Canvas.h"

namespace brigade
{

SceneObject* BaseController::Instantiate(int pathId)
{
    return ResManager::InstantiateForPathId(pathId);
}

SceneObject* BaseController::Instantiate(const std::string& path)
{
    return ResManager::Instantiate(PackagedResources::Load<Asset>(path + ".model"));
}

void BaseController::Adopt(SceneObject& object, Transform* parent, BaseView* strayView)
{
    mObject = object;
    mCanvas = object.GetComponent<Canvas>();
    if (parent)
        object.GetTransform().SetParent(parent, false);
    else if (!mCanvas)
        UIManager::Instance()->AddNormal(&object.GetTransform());

    // Init looks for this view before it adds its own, so the one destroyed here came with the
    // model and is never the new one.
    if (!strayView)
        return;
    strayView->Destroy();
    Debugger::LogError("DO NOT ADD VIEW COMPONET TO TEMPLATE! PLS CHECK TEMPLATE:{0}", object.Name());
}

void BaseController::ChangeStage(int stage)
{
    if (mView)
        mView->ChangeStage(stage, true);
}

void BaseController::DoClose()
{
    // The view's final callbacks may run after this controller is gone.
    if (BaseView* const view = mView.GetUntilFreed())
        view->SetControl(nullptr);
    mView = nullptr;
    // mObject is emptied before Destroy runs, so the destructor's DoClose after an explicit one
    // hands over null.
    ResManager::Destroy(std::exchange(mObject, nullptr));
}

void BaseController::EnableCanvas(bool show)
{
    if (mCanvas)
        mCanvas->SetEnabled(show);
}

void BaseController::SetActive(bool active)
{
    if (mObject)
        mObject->SetActive(active);
}

} // namespace brigade
