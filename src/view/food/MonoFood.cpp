#include "view/food/MonoFood.h"

#include "battle/entities/food/Food.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/EventViewToView.h"
#include "framework/resources/ResManager.h"
#include "platform/render/Renderer.h"
#include "view/base/MonoContainer.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/model/Outline.h"

#include "element.pb.h"

#include <fmt/format.h>

namespace brigade
{

namespace
{

std::shared_ptr<Material> LoadFirstMaterial(const google::protobuf::RepeatedField<int>& ids, int formId)
{
    if (!ids.empty())
        return ResManager::Load<Material>(ids[0]);
    Debugger::LogError(fmt::format("The food form {} lacks a material", formId));
    return nullptr;
}

} // namespace

void MonoFood::MonoRebind(SceneObject& object)
{
    mIcons.clear();
    for (const int id : PBElementsModel->element_ids())
    {
        const auto* const element = DataManager::Instance()->Get<RES::PB_Element>(id);
        mIcons.push_back(element ? element->icon() : 0);
    }

    // The interface knows the status icons by the old model's transform; and stations take that model from the pool
    // as it is, so it goes back without its highlight.
    if (transform)
    {
        ClearStatusIcon();
        ShowMaterial(_normalMaterial, false);
    }
    const auto renderers = object.GetComponentsInChildren<Renderer>();
    _skinMeshRenderer = renderers.empty() ? nullptr : renderers.front();
    MonoMoveable::MonoRebind(object);
    TryCreateFoodIcon();
}

void MonoFood::SetMonoParent(MonoContainer* parent, MonoContainer* root)
{
    MonoMoveable::SetMonoParent(parent, root);
    TryCreateFoodIcon();
}

bool MonoFood::ChangeState(KitchenUtensilState state)
{
    if (!MonoMoveable::ChangeState(state))
        return false;

    switch (state)
    {
    case KitchenUtensilState::Idle:
    case KitchenUtensilState::Working:
        return true;
    case KitchenUtensilState::Complete:
        DispatchEvent(EventViewToView::EVT_CREAT_COMPLETE_ICON, transform.Get());
        return true;
    case KitchenUtensilState::Warning:
        DispatchEvent(EventViewToView::EVT_CLEAR_COMPLETE_ICON, transform.Get());
        return true;
    case KitchenUtensilState::OverCooked:
        DispatchEvent(EventViewToView::EVT_CLEAR_FOOD_ICON, this);
        DispatchEvent(EventViewToView::EVT_CLEAR_WARNING_ICON, transform.Get());
        DispatchEvent(EventViewToView::EVT_CREATE_BURN_ICON, transform.Get());
        return true;
    case KitchenUtensilState::Stop:
        break;
    }
    Debugger::LogError("ChangeState[state] is not support.");
    return true;
}

bool MonoFood::ChangeWorking(bool working)
{
    if (!MonoMoveable::ChangeWorking(working))
        return false;
    ResendWarning();
    return true;
}

void MonoFood::ResetProgress(FP progress, bool red)
{
    MonoMoveable::ResetProgress(progress, red);
    if (red)
        ResendWarning();
}

// Materials

void MonoFood::LoadTheme(const Theme*)
{
    _normalMaterial = LoadFirstMaterial(PBElementsModel->mat_arrays(), PBElementsModel->id());
    _lightMaterial = LoadFirstMaterial(PBElementsModel->mat_h_arrays(), PBElementsModel->id());
}

void MonoFood::AdjustSkin(bool forbidden)
{
    ShowMaterial(Lighting ? _lightMaterial : _normalMaterial, forbidden);
}

void MonoFood::ShowMaterial(const std::shared_ptr<Material>& material, bool forbidden)
{
    if (!_skinMeshRenderer || !material)
        return;

    _skinMeshRenderer->SetSharedMaterial(material);
    if (Outline::IsDrawnBy(material.get()))
        Outline::Tint(*_skinMeshRenderer, forbidden);
    else
        Outline::Untint(*_skinMeshRenderer);
}

// Icons

bool MonoFood::IsSourceFood() const
{
    if (PBElementsModel->element_ids_size() != 1)
        return false;
    const auto* const element = DataManager::Instance()->Get<RES::PB_Element>(PBElementsModel->element_ids(0));
    return element && element->food_source() == element->id();
}

void MonoFood::TryCreateFoodIcon()
{
    const MonoContainer* const parent = MonoParent();
    if (!parent)
        return;

    if (!IsSourceFood())
        DispatchEvent(EventViewToView::EVT_CREATE_FOOD_ICON, static_cast<MonoMoveable*>(this), mIcons,
                      parent->Capacity());
    if (PBElementsModel->is_need_work())
    {
        ResendWarning();
        if (WorkingState == KitchenUtensilState::Complete)
            DispatchEvent(EventViewToView::EVT_CREAT_COMPLETE_ICON, transform.Get());
    }
    if (WorkingState == KitchenUtensilState::OverCooked)
        DispatchEvent(EventViewToView::EVT_CREATE_BURN_ICON, transform.Get());
}

void MonoFood::ResendWarning()
{
    if (WorkingState != KitchenUtensilState::Warning)
        return;

    if (!Working)
        DispatchEvent(EventViewToView::EVT_CLEAR_WARNING_ICON, transform.Get());
    else if (Food* const food = As<Food>(LogicSelf()); food && food->Parent())
        DispatchEvent(EventViewToView::EVT_UPDATE_WARNING_ICON, transform.Get(), food->GetWarningProgress().AsInt(),
                      MonoMoveableManager::Instance()->CheckLookSameTeam(BindGuid));
}

void MonoFood::ClearStatusIcon()
{
    DispatchEvent(EventViewToView::EVT_CLEAR_COMPLETE_ICON, transform.Get());
    DispatchEvent(EventViewToView::EVT_CLEAR_WARNING_ICON, transform.Get());
    DispatchEvent(EventViewToView::EVT_CLEAR_BURN_ICON, transform.Get());
    DispatchEvent(EventViewToView::EVT_CLEAR_SLIDER, transform.Get());
}

void MonoFood::ClearIcon()
{
    DispatchEvent(EventViewToView::EVT_CLEAR_FOOD_ICON, this);
    ClearStatusIcon();
}

} // namespace brigade
