/*
 * Answers the elimination of a team with a bullet that flies to its chef and turns it to stone.
 * The death event creates the bullets and sets beginShot; Update then waits, moves the bullets
 * through Fly and stops when none is left. Teams already out at Init skip the flight and get the
 * stone material at once. _bulletDict holds the shots between frames, and Clear drops them with
 * the subscription.
 */
#include "view/scenery/LiveRaceDeathUtil.h"

#include "battle/stages/TeamExtension.h"
#include "core/Clock.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "framework/resources/ResManager.h"
#include "platform/animation/Animator.h"
#include "platform/render/Material.h"
#include "platform/scene/Fields.h"
#include "view/base/DB_RES_CONST.h"
#include "view/characters/AnimatorStringToHash.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

#include <algorithm>

namespace brigade
{

void LiveRaceDeathUtil::Describe(Fields& fields)
{
    fields("StoneMaterial", StoneMaterial);
    fields("stoneEffRoot", stoneEffRoot);
}

void LiveRaceDeathUtil::Init()
{
    // Must come before TakeEliminatedChefs below, which passes over the teams in this set.
    _failedTeam.clear();
    _timer = 0;
    _deathStart = PooledObject(DB_RES_CONST::PFB_Eff_battleroyale_death_start, &GetTransform());
    if (_deathStart)
    {
        _deathStart->GetTransform().SetLocalPosition({});
        _deathStart->SetActive(false);
    }
    // A team without a child of its name, or whose child has no animator, gets no entry here; its
    // chef still turns to stone, but no effect plays.
    for (const Team team : {Team::TeamA, Team::TeamB, Team::TeamC, Team::TeamD})
        if (const Transform* const effect =
                stoneEffRoot ? stoneEffRoot->GetTransform().Find(TeamExtension::GetString(team)) : nullptr)
            if (const auto animators = effect->Object().GetComponentsInChildren<Animator>(); !animators.empty())
                TeamStoneEffDict[team] = animators.front();
    // A material named by the scene takes precedence over the common one.
    if (!StoneMaterial)
        StoneMaterial = ResManager::Load<Material>(DB_RES_CONST::Mat_ENDE_Stone);
    mDeath =
        EventManager.Subscribe(EventToView::EVT_BEGIN_DEATH_ANIM, Listen<&LiveRaceDeathUtil::BeginDeathAnim>(this));

    // Those who were out before the view was built.
    for (MonoPlayer* const chef : TakeEliminatedChefs())
        TurnToStone(*chef);
}

void LiveRaceDeathUtil::Clear()
{
    mDeath.Cancel();
    beginShot = false;
    _deathStart.Reset();
    _bulletDict.clear();
}

void LiveRaceDeathUtil::BeginDeathAnim()
{
    beginShot = true;
    if (_deathStart)
        _deathStart->SetActive(true);
    for (const MonoPlayer* const chef : TakeEliminatedChefs())
    {
        PooledObject bullet(DB_RES_CONST::PFB_Eff_battleroyale_death_bullet, &GetTransform());
        if (bullet)
            bullet->GetTransform().SetLocalPosition({});
        _bulletDict[chef->BindGuid] = std::move(bullet);
    }
}

void LiveRaceDeathUtil::Update()
{
    if (!beginShot)
        return;
    // The timer is not set back after a volley, so bullets of a later death event start to move at
    // the next update.
    if (_timer < WaitTime)
    {
        _timer += Clock::DeltaTime();
        return;
    }

    // An empty bullet is dropped without a flight. For the others, Fly moves the bullet and its
    // result decides whether the entry goes.
    std::erase_if(_bulletDict, [this](const auto& shot) { return !shot.second || Fly(*shot.second, shot.first); });
    beginShot = !_bulletDict.empty();
    if (!beginShot && _deathStart)
        _deathStart->SetActive(false);
}

void LiveRaceDeathUtil::TurnToStone(MonoPlayer& chef)
{
    if (StoneMaterial)
        chef.SetMaterial(StoneMaterial);
}

bool LiveRaceDeathUtil::Fly(SceneObject& bullet, int guid)
{
    // The chef is looked up anew each frame, as its view may have gone during the flight; the
    // bullet then ends without a hit.
    auto* const chef = MonoMoveableManager::Instance()->GetMonoMoveable<MonoPlayer>(guid);
    if (!chef)
        return true;

    // A long frame must not carry it past the chef, or it would swing to and fro for ever.
    constexpr float HitDistance = 0.5F;
    Transform& place = bullet.GetTransform();
    const Vector3 way = chef->Position() - place.Position();
    if (Length(way) >= HitDistance)
    {
        // In a frame of 0.1 seconds the step is 0.8. With 0.6 left to go, the bullet moves just
        // 0.6, and the next frame finds it within the hit distance.
        place.SetPosition(place.Position() + Normalized(way) * std::min(BulletSpeed * Clock::DeltaTime(), Length(way)));
        return false;
    }

    TurnToStone(*chef);
    // For a team without an entry, the brackets insert an empty handle, which fails the test.
    if (const Handle<Animator>& effect = TeamStoneEffDict[chef->GetBindTeam()])
        AnimatorStringToHash::SetTrigger(*effect, "Play");
    return true;
}

} // namespace brigade
