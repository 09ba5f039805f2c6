/*
 * Makes and drops the objects that hang on a chef's model, from the knife to the pendants.
 * MonoResetAttach clears everything and builds it anew; only the fishing rod waits until
 * FishingRod is first asked for. Most objects hang on a bind point or on the view's own transform,
 * so the model has to be bound before. The members hold what was made until MonoClearAttach lets
 * it go, and the battle's mode and the graphics level decide which extras a chef gets.
 */
#include "battle/engine/EngineBattle.h"
#include "config/DataManager.h"
#include "framework/device/GraphicSettings.h"
#include "frontend/ui/LuaUtils.h"
#include "view/art/FollowRotation.h"
#include "view/base/DB_RES_CONST.h"
#include "view/camera/CameraControl.h"
#include "view/characters/MonoPlayer.h"
#include "view/characters/PlayerIndicatorArrow.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/model/BindPointType.h"
#include "view/ports/ViewGuides.h"

#include "chef.pb.h"

namespace brigade
{
namespace
{

// Levels 0 and 1 get the shadow object; from 2 on MonoGenShadows makes none.
constexpr int LowestLevelWithShadows = 2;
constexpr float HeadArrowSeconds = 6;

/// An observer sees a ring under every chef; 0 for a team without one.
int IndicatorRingOf(Team team)
{
    switch (team)
    {
    case Team::TeamA:
        return DB_RES_CONST::Indicator_Ring_Blue;
    case Team::TeamB:
        return DB_RES_CONST::Indicator_Ring_Red;
    case Team::TeamC:
        return DB_RES_CONST::Indicator_Ring_Green;
    case Team::TeamD:
        return DB_RES_CONST::Indicator_Ring_Yellow;
    default:
        return 0;
    }
}

template <class T>
T& ComponentOfAttachment(SceneObject& object)
{
    // An object that already carries the component keeps it, so that it never gets a second one
    // here.
    T* const known = object.GetComponent<T>();
    return known ? *known : object.AddComponent<T>();
}

} // namespace

void MonoPlayer::MonoResetAttach()
{
    // The pendant lists are only appended to, so without this a second reset would double them.
    MonoClearAttach();
    MonoGenKnife();
    MonoGenShadows();
    MonoGenHeadArrow();
    MonoGenIndicatorArrow();
    MonoGenPendant();
}

void MonoPlayer::MonoClearAttach()
{
    mKnifeSceneObject.Reset();
    mShadowSceneObject.Reset();
    // The timer's callback empties the arrow's member, so one left running could take away an
    // arrow made later.
    mHeadArrowTimer.Cancel();
    mHandArrowSceneObject.Reset();
    // Init gave the component a reference to this chef, so it is cleared before the object goes.
    // MonoGenIndicatorArrow made sure that the component is there.
    if (mIndicatorArrowSceneObject)
        mIndicatorArrowSceneObject->GetComponent<PlayerIndicatorArrow>()->Clear();
    mIndicatorArrowSceneObject.Reset();
    mPendantObjects.clear();
    mPendantResIds.clear();
    mFishingRodNode = nullptr;
    mFishingRod.Reset();
}

void MonoPlayer::MonoGenKnife()
{
    mKnifeSceneObject = PooledObject(DB_RES_CONST::PFB_Knife, GetBindPoint(BindPointType::KnifePoint));
    if (!mKnifeSceneObject)
        return;
    mKnifeSceneObject->GetTransform().SetLocalPosition({});
    mKnifeSceneObject->GetTransform().SetLocalRotation({});
    mKnifeSceneObject->SetActive(false);
}

void MonoPlayer::SetKnife(SceneObject* knife)
{
    // Gives up the old knife without destroying or returning it, as the caller owns it now;
    // assigning over it would let it go.
    mKnifeSceneObject.Release();
    mKnifeSceneObject = PooledObject(knife);
}

void MonoPlayer::MonoGenShadows()
{
    if (static_cast<int>(GraphicSettings::Level()) >= LowestLevelWithShadows)
        return;
    mShadowSceneObject = PooledObject(DB_RES_CONST::Mesh_Shadow, transform.Get());
    if (mShadowSceneObject)
        mShadowSceneObject->GetTransform().SetLocalPosition({0, 0.2f, 0});
}

void MonoPlayer::MonoGenHeadArrow()
{
    // The modes are compared by order: those before Local show no arrow, and License shows one
    // only when the guide asks for it.
    const LockStepMode mode = EngineBattle::Instance()->GetLockStepMode();
    if (mode < LockStepMode::Local || !IsWatched() ||
        (mode == LockStepMode::License && !ViewGuides::Instance().ShowPlayerArrow()))
        return;

    mHandArrowSceneObject = PooledObject(DB_RES_CONST::Arrow3D, transform.Get());
    if (!mHandArrowSceneObject)
        return;
    ComponentOfAttachment<FollowRotation>(*mHandArrowSceneObject)
        .SetFollowTarget(&CameraControl::Instance()->GetTransform(), {});
    mHandArrowSceneObject->GetTransform().SetLocalPosition({0, 2.2f, 0});
    mHeadArrowTimer.Start(HeadArrowSeconds, [this] { mHandArrowSceneObject.Reset(); });
}

void MonoPlayer::MonoGenIndicatorArrow()
{
    const LockStepMode mode = EngineBattle::Instance()->GetLockStepMode();
    int resId = 0;
    // Observer is asked first, because there every chef gets his team's ring, whereas elsewhere
    // only the watched chef is marked.
    if (mode == LockStepMode::Observer)
        resId = IndicatorRingOf(GetBindTeam());
    else if (mode >= LockStepMode::Local && IsWatched())
        resId = DB_RES_CONST::IndicatorArrow;
    if (resId == 0)
        return;

    mIndicatorArrowSceneObject = PooledObject(resId, GetBindPoint(BindPointType::VFXPoint));
    if (mIndicatorArrowSceneObject)
        ComponentOfAttachment<PlayerIndicatorArrow>(*mIndicatorArrowSceneObject).Init(*this);
}

void MonoPlayer::SetIndicatorArrowActive(bool show)
{
    if (mIndicatorArrowSceneObject)
        mIndicatorArrowSceneObject->SetActive(show);
}

void MonoPlayer::MonoGenPendant()
{
    if (mSkinId != 0)
        LuaUtils::SetDisplay(transform.Get(), mSkinId);

    for (const int id : mPendantIds)
    {
        const auto* const pendant = id < 1 ? nullptr : DataManager::Instance()->Get<RES::PB_Pendant>(id);
        if (!pendant)
            continue;
        for (const RES::PendantModel& model : pendant->model())
        {
            if (model.pendantmodelbattle() < 1)
                continue;
            // Both maps grow together, so entry i under a bind point is the object made from
            // resource i there. Two models on one point give two lists of length 2.
            mPendantObjects[model.attachpoint()].emplace_back(
                LuaUtils::CreateObj(model.pendantmodelbattle(), GetBindPoint(model.attachpoint()), "Default"));
            mPendantResIds[model.attachpoint()].push_back(model.pendantmodelbattle());
        }
    }
}

SceneObject* MonoPlayer::FishingRod()
{
    if (mFishingRod)
        return mFishingRod.Get();

    mFishingRod = PooledObject(DB_RES_CONST::PFB_FishingRod_Self);
    ResetFishingRodTransform();
    if (mFishingRod)
        mFishingRodNode =
            mFishingRod->GetTransform().Find("Anim_noOptimize_FishingRodSelf_Up/Point001/addbone_fishingrod_06");
    return mFishingRod.Get();
}

void MonoPlayer::ResetFishingRodTransform()
{
    // FishingRod calls this before it checks its result, so a rod that could not be made has to be
    // let through.
    if (!mFishingRod)
        return;
    mFishingRod->GetTransform().SetParent(GetBindPoint(BindPointType::KnifePoint), false);
    mFishingRod->GetTransform().ResetPlacement();
}

} // namespace brigade
