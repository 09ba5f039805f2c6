/*
 * Splits a screen into a base node and a list of stages when the view starts, and Find and
 * ChangeStage then work on what was collected. DoClose and SetActive pass through the controller,
 * which owns the object, and do nothing without one.
 */
#include "frontend/ui/BaseView.h"

#include "core/Debugger.h"
#include "frontend/ui/BaseController.h"

namespace brigade
{

void BaseView::StartBase()
{
    // Must precede ChangeStage, which refuses index 0 while the list is empty.
    CollectStages();
    ChangeStage(0, true);
    SetButton("_btn_close", [this] { DoClose(); });
}

void BaseView::CollectStages()
{
    const Transform& root = FindRoot();
    mBase = root.Find("Base");
    if (!mBase)
        mBase = root.Find("base");

    const Transform* const parent = root.Find("Stage");
    if (!parent)
        return Debugger::LogWarning("CAN NOT FIND STAGE IN TEMPLATE: {0}", Object().Name());
    if (parent->ChildCount() == 0)
        return Debugger::LogWarning("INVALID STAGE, PLS CHECK UI TEMPLATE: {0}", Object().Name());
    // A stage's index counts matching children only: "Stage1", "Bg", "Stage2" become stage 0 and
    // stage 1.
    for (int i = 0; i < parent->ChildCount(); ++i)
        if (SceneObject& child = parent->GetChild(i)->Object(); child.Name().find("Stage") != std::string::npos)
            mStages.push_back(child);
}

// With three stages, 0 to 2 are valid; any other number is logged and leaves CurStage and the
// visible stage unchanged.
void BaseView::ChangeStage(int stage, bool callback)
{
    if (stage < 0 || stage >= std::ssize(mStages))
        return Debugger::LogError("INVALID STAGE: {0}", stage);
    CurStage = stage;
    for (const auto& each : mStages)
        SetActive(each.Get(), false);
    SetActive(mStages[stage].Get(), true);
    if (callback)
        ChangeStageCallBack(stage);
}

void BaseView::DoClose()
{
    if (mControl)
        mControl->DoClose();
}

void BaseView::SetActive(bool active)
{
    if (mControl)
        mControl->SetActive(active);
}

Transform* BaseView::Find(std::string_view name)
{
    if (Transform* const found = mBase ? mBase->Find(name) : nullptr)
        return found;
    // The lowest index wins when several stages contain the name; CurStage plays no part.
    for (const auto& stage : mStages)
        if (Transform* const found = stage ? stage->GetTransform().Find(name) : nullptr)
            return found;
    return GetTransform().Find(name);
}

} // namespace brigade
