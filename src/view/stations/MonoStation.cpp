/*
 * Shows what a station is doing: a cooking state becomes particles and sounds from the station's
 * table row and, for kinds whose kitchen row marks them as working, moves of the animator.
 * ChangeState leads this path: the base class takes the state first, then ShowEffects and Animate
 * follow. MonoRebind hangs the idle effect on the model, MonoReset subscribes to the property
 * changes that set the animator's speeds, and MonoClear undoes both. The battle's station is
 * looked up when needed rather than held, so the methods that read it allow for null.
 */
#include "view/stations/MonoStation.h"

#include "PB_MapStationData.pb.h"
#include "battle/engine/EngineBattle.h"
#include "battle/entities/food/ElementData.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/StationUtensilData.h"
#include "battleinfo.pb.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "element.pb.h"
#include "platform/animation/Animator.h"
#include "platform/collision/BoxCollider.h"
#include "platform/render/ParticleSystem.h"
#include "view/base/DB_RES_CONST.h"
#include "view/flow/MonoSoundManager.h"
#include "view/model/BindPointGroup.h"
#include "view/model/MaterialConfig.h"
#include "view/stations/MapCollider.h"

namespace brigade
{

namespace
{

constexpr std::string_view WorkSpeedRatio = "WorkSpeedRatio";
constexpr std::string_view WarningSpeedRatio = "WarningSpeedRatio";
constexpr float PlateThickness = 0.05F;
constexpr FP RebornSmokeTime = 1000;

// Takes 402 to 411 without 410: 405 passes, while 410 and 412 do not.
bool IsSpeedProperty(int cPropType)
{
    constexpr int First = 402;
    constexpr int Last = 411;
    constexpr int WarningValue = 410;
    return cPropType >= First && cPropType <= Last && cPropType != WarningValue;
}

} // namespace

MonoStation::MonoStation(ContainerType type)
    : MonoContainer(type), PBStation(StationUtensilData::GetStation(type)),
      PBStationKitchen(DataManager::Instance()->Get<RES::PB_StationKitchen>(static_cast<int>(type))),
      mTables(DataManager::Instance()->HoldTables())
{
}

void MonoStation::MonoRebind(SceneObject& object)
{
    MonoContainer::MonoRebind(object);
    if (!PBStation || PBStation->particle_idle() <= 0)
        return;

    // The base class has to rebind first, since the effect hangs under AttachPoint. Assigning
    // replaces the effect of an earlier rebind.
    _workEffect = PooledObject(PBStation->particle_idle(), AttachPoint.Get());
    if (_workEffect)
        _workEffect->GetTransform().SetLocalPosition({});
}

void MonoStation::MonoReset(KitchenUtensilState state)
{
    MonoContainer::MonoReset(state);
    if (mAnimator)
    {
        // Notes which speed parameters this animator has, so that OnCookingSpeedChange writes to
        // no parameter that is missing. One match is enough, and the parameters after it do not
        // undo it.
        for (const AnimatorParameter& parameter : mAnimator->Parameters())
        {
            HasWorkSpeedRatio |= parameter.name == WorkSpeedRatio;
            HasWarnSpeedRatio |= parameter.name == WarningSpeedRatio;
        }
    }
    mPropertyChanges = EventManager.SubscribeProp(BindGuid, Listen<&MonoStation::OnCookingSpeedChange>(this));
}

void MonoStation::MonoClear()
{
    CutAudioResId = 0;
    // Cancelled before the base class clears, so that no property change reaches a view that is
    // being taken apart.
    mPropertyChanges.Cancel();
    _workEffect.Reset();
    MonoContainer::MonoClear();
}

// Gives the view its collider, sized by the station's map record. Without prediction or without a
// record there is none, and SetPhysicsActive then does nothing.
void MonoStation::PredictionReset()
{
    if (!EngineBattle::Instance()->CheckPredictionEnable())
        return;

    MonoContainer::PredictionReset();
    const Station* const station = LogicStation();
    if (!station || !station->PbMapStation())
        return;

    const Station::MapRecord& record = *station->PbMapStation();
    if (record.ismovestation())
        SetPredictionEnable(true);
    const auto& size = record.dtm().dtmsize();
    mBoxCollider = &FitMapCollider(*sceneObject, size.x(), size.y(), size.z());
}

void MonoStation::LoadTheme(const Theme* theme)
{
    for (const Handle<MaterialConfig>& config : MaterialConfigs)
    {
        if (config)
            config->LoadTheme(theme, config->_themeTeam, GetBindTeam());
    }
}

bool MonoStation::ChangeState(KitchenUtensilState state)
{
    // Read before the base class takes the new state, because Animate needs to know where the food
    // came from.
    const KitchenUtensilState previous = WorkingState;
    if (!MonoContainer::ChangeState(state) || !PBStation)
        return false;

    // A state without effects is logged, yet the result stays true, as the base class has already
    // accepted the change.
    if (!ShowEffects(state))
        Debugger::LogError("ChangeState[state] is not support.");
    else if (PBStationKitchen && PBStationKitchen->working())
        Animate(previous, state);
    return true;
}

// Relies on ChangeState having checked PBStation. Idle and Warning start no sound here; Stop
// leaves the switch and gives false.
bool MonoStation::ShowEffects(KitchenUtensilState state)
{
    switch (state)
    {
    case KitchenUtensilState::Idle:
        ChangeFx(PBStation->particle_idle());
        return true;
    case KitchenUtensilState::Working:
        PlayStartLoopSound(state, PBStation->start_work_audio(), PBStation->working_audio());
        ChangeFx(PBStation->particle_working());
        return true;
    case KitchenUtensilState::Complete:
        PlaySound(state, PBStation->finish_audio());
        ChangeFx(PBStation->particle_complete());
        return true;
    case KitchenUtensilState::Warning:
        ChangeFx(PBStation->particle_warning());
        return true;
    case KitchenUtensilState::OverCooked:
        PlaySound(state, PBStation->overcooked_audio());
        ChangeFx(PBStation->particle_overcooked());
        return true;
    case KitchenUtensilState::Stop:
        break;
    }
    return false;
}

// From Idle to OverCooked this plays PutIn, Warning and Burnt in that order; from Working to
// OverCooked it plays Burnt alone. Idle to Complete plays PutIn, and Working to Complete plays
// nothing.
void MonoStation::Animate(KitchenUtensilState from, KitchenUtensilState to)
{
    using enum KitchenUtensilState;
    if (to == Idle)
        return ChangeAnimation("TakeOut");

    // Food that is put in half done takes the animator through the states that it skipped.
    if (to == Working || from == Idle)
        ChangeAnimation("PutIn");
    if (to == Warning || (to == OverCooked && from == Idle))
        ChangeAnimation("Warning");
    if (to == OverCooked)
        ChangeAnimation("Burnt");
}

void MonoStation::PutContent(MonoMoveable& content, int handler, bool top)
{
    MonoContainer::PutContent(content, handler, top);
    // A handler of 0 means that no one put it down, so there is no one to hear it.
    if (handler != 0)
        MonoSoundManager::Instance()->PlaySound(DB_RES_CONST::Item_PutDown0, PB_SoundVisibility::SELF, handler, false);
}

ContainerType MonoStation::GetVirtualType() const
{
    return PBStationKitchen ? static_cast<ContainerType>(PBStationKitchen->virtual_container_type()) : _containerType;
}

void MonoStation::OnRebornHandle(FPVector position)
{
    PooledObject smoke(DB_RES_CONST::BigSmoke);
    if (!smoke)
        return;

    smoke->GetTransform().SetPosition(position.GetVector());
    if (ParticleSystem* const particles = smoke->GetComponent<ParticleSystem>())
        particles->Play();
    // The smoke is handed over, since as a local it would be given up when this method returns.
    DestroyDelay(std::move(smoke), RebornSmokeTime);
}

void MonoStation::SetPhysicsActive(bool active)
{
    if (mBoxCollider)
        mBoxCollider->SetEnabled(active);
}

// The guid goes unused because the subscription is already for this view's BindGuid. A change to
// one speed property refreshes both ratios.
void MonoStation::OnCookingSpeedChange(int /*guid*/, int cPropType)
{
    const Station* const station = IsSpeedProperty(cPropType) ? LogicStation() : nullptr;
    if (!station || !mAnimator)
        return;

    if (HasWorkSpeedRatio)
        mAnimator->SetFloat(WorkSpeedRatio, station->GetAttributeRatio(AppendAttributeType::CookingSpeed).AsFloat());
    if (HasWarnSpeedRatio)
        mAnimator->SetFloat(WarningSpeedRatio, station->GetAttributeRatio(AppendAttributeType::ToOverSpeed).AsFloat());
}

void MonoStation::Stack(std::span<const Handle<MonoMoveable>> plates)
{
    for (std::size_t i = 0; i < plates.size(); ++i)
    {
        // The third plate lies at a height of 0.1. An empty handle still takes up its place, so
        // the plates above it do not move down.
        if (plates[i])
            plates[i]->transform->SetLocalPosition({0, PlateThickness * static_cast<float>(i), 0});
    }
}

void MonoStation::Show(SceneObject* object, bool visible)
{
    if (object)
        object->SetActive(visible);
}

SceneObject* MonoStation::FindPart(std::string_view bindPoint)
{
    Transform* const point = mBindPointGroup ? mBindPointGroup->GetPoint(bindPoint) : nullptr;
    return point ? &point->Object() : nullptr;
}

PooledObject MonoStation::TakeFoodModel(std::string_view viewName, int elementId, Transform* parent)
{
    // The lookup takes a list of ingredients, so a single food is passed as a list of one.
    const RES::PB_ElementsModel* const model =
        ElementData::GetElementsModel(std::span<const int>(&elementId, 1), ContainerType::Table);
    if (!model)
    {
        Debugger::LogError("{1} ElementsModel:[{0}] is not exist.", elementId, viewName);
        return {};
    }
    return PooledObject(model->model_path(), parent);
}

void MonoStation::PlayTeamSound(int resId) const
{
    MonoSoundManager::Instance()->PlaySound(resId, PB_SoundVisibility::SELF_TEAM, static_cast<int>(GetBindTeam()),
                                            false);
}

const Station* MonoStation::LogicStation() const
{
    return dynamic_cast<const Station*>(LogicSelf());
}

} // namespace brigade
