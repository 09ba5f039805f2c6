/*
 * Keeps the views in a map ordered by guid, and hands them their updates, their clearing and each
 * change of who is watched. Removal takes two steps: RemoveMoveable moves a view to mRemoved, and
 * FreeRemoved destroys it at the next Update, so a view that is removed during its own callback
 * stays valid until then. ForEachView is the one walk over the map, and it allows for such
 * removals. Self is the local player's chef and Look the watched one; both start out the same and
 * part when ChangeLookPlayer is called.
 */
#include "view/flow/MonoMoveableManager.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "core/ClassName.h"
#include "core/Debugger.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/StationEventHandlers.h"
#include "view/flow/ViewEventHandlers.h"

namespace brigade
{

// Constructor and destructor are defined here because the header only declares the two handler
// classes, and unique_ptr needs the complete types to destroy them.
MonoMoveableManager::MonoMoveableManager() = default;
MonoMoveableManager::~MonoMoveableManager() = default;

// The growth of mRemoved shows that the function removed views, perhaps the current one, whose
// iterator would then be invalid. The walk goes on by guid instead. With the guids 3, 5 and 8, if
// 5 removes itself and 8, upper_bound(5) is the end; if it removes only itself, the walk goes on
// at 8. The function must not call FreeRemoved, which would destroy a view in use and spoil the
// comparison.
template <class Function>
void MonoMoveableManager::ForEachView(const Function& function)
{
    for (auto entry = _monoMoveables.begin(); entry != _monoMoveables.end();)
    {
        const int guid = entry->first;
        const size_t removed = mRemoved.size();
        function(*entry->second);
        entry = mRemoved.size() == removed ? std::next(entry) : _monoMoveables.upper_bound(guid);
    }
}

void MonoMoveableManager::Initialize()
{
    mHandlers = std::make_unique<ViewEventHandlers>(*this);
    mStationHandlers = std::make_unique<StationEventHandlers>(*this);

    const GameRoom& room = *GameRoom::Instance();
    // An observer who follows no particular player sees the whole kitchen.
    if (EngineBattle::Instance()->GetLockStepMode() == LockStepMode::Observer && room.ObserverPlayerId == 0)
        SetGodView(true);

    const RoomPlayer* const member = room.GetSelfPlayer();
    if (const Player* const chef =
            member ? MoveableManager::Instance()->GetPlayerByPlayerId(member->playerId) : nullptr)
    {
        // The local player starts by watching his own chef. ChangeLookPlayer later moves only the
        // Look half.
        SetSelfPlayer(chef->GetGuid());
        SetLookPlayer(chef->GetGuid());
    }
    else
        Debugger::LogError("The local member has no chef in the battle");
    IsInit = true;
}

void MonoMoveableManager::Clear()
{
    // The handlers hold a reference to this manager, so they go before the views that they work
    // on.
    mHandlers.reset();
    mStationHandlers.reset();
    // Icons are cleared in a pass of their own, while no view has gone through MonoClear yet. A
    // view may have lost its scene object already, and is then skipped.
    ForEachView(
        [](MonoMoveable& view)
        {
            if (view.sceneObject)
                view.ClearIcon();
        });
    ForEachView([](MonoMoveable& view) { view.MonoClear(); });
    // The member is empty before the old map is destroyed at the end of this statement, so a
    // lookup from a view's destructor finds nothing instead of a map that is half destroyed.
    std::exchange(_monoMoveables, {});
    FreeRemoved();

    mFlagGodView = false;
    SelfTeam = LookTeam = Team::NoTeam;
    SelfGuid = LookGuid = 0;
    IsInit = false;
}

void MonoMoveableManager::Update()
{
    if (!IsInit)
        return;
    // Frees what was removed since the last frame. Views removed during the walk below stay until
    // the next Update.
    FreeRemoved();
    ForEachView([](MonoMoveable& view) { view.Update(); });
}

void MonoMoveableManager::AddMoveable(std::unique_ptr<MonoMoveable> view, KitchenUtensilState state)
{
    if (!view)
        return;
    const int guid = view->GetBindGUID();
    // The earlier view is released while it is still registered. The new one is registered before
    // its MonoReset, so that lookups made during the reset already find it.
    if (MonoMoveable* const before = Lookup(guid))
        before->MonoRelease();
    (_monoMoveables[guid] = std::move(view))->MonoReset(state);
}

void MonoMoveableManager::RemoveMoveable(int guid)
{
    // An unknown guid yields an empty node and is ignored.
    if (auto entry = _monoMoveables.extract(guid))
        mRemoved.push_back(std::move(entry.mapped()));
}

MonoMoveable* MonoMoveableManager::Lookup(int guid) const
{
    const auto entry = _monoMoveables.find(guid);
    return entry == _monoMoveables.end() ? nullptr : entry->second.get();
}

// Tells apart the two reasons for a failed typed lookup: the guid has a view of another type, or
// it has none.
void MonoMoveableManager::LogMiss(int guid, std::string_view wantedType) const
{
    if (const MonoMoveable* const view = Lookup(guid))
        Debugger::LogError("The target type is error, please check it! guid = {0}, type = {1}, type = {2}", guid,
                           wantedType, ClassName(typeid(*view)));
    else
        Debugger::LogError("No entity found in _monoMoveables, guid = {0}, count = {1}", guid, _monoMoveables.size());
}

MonoMoveable* MonoMoveableManager::GetMonoMoveable(int guid) const
{
    MonoMoveable* const view = Lookup(guid);
    if (!view)
        Debugger::LogError("No entity found in _monoMoveables, guid = {0}", guid);
    return view;
}

void MonoMoveableManager::ChangeGodView(bool value)
{
    if (value == mFlagGodView)
        return;
    // The flag changes after the walk, so checks made during it still see the old mode. The
    // working sounds are refreshed last, as they have to follow the new one.
    ForEachView(
        [&](MonoMoveable& view)
        {
            if (value)
                view.RemoveOwnerProgress(LookGuid);
            else
                view.ResendOwnerProgress(LookGuid);
        });
    mFlagGodView = value;
    RefreshWorkingSounds();
}

void MonoMoveableManager::SetSelfPlayer(int guid)
{
    // An unknown guid changes nothing, so guid and team stay those of one chef.
    if (const AbstractMoveable* const chef = MoveableManager::Instance()->GetMoveable(guid))
    {
        SelfGuid = guid;
        SelfTeam = chef->GetTeam();
    }
}

void MonoMoveableManager::SetLookPlayer(int guid)
{
    if (const AbstractMoveable* const chef = MoveableManager::Instance()->GetMoveable(guid))
    {
        LookGuid = guid;
        LookTeam = chef->GetTeam();
    }
}

void MonoMoveableManager::ChangeLookPlayer(int guid)
{
    if (guid == LookGuid)
        return;
    // This comes before SetLookPlayer, since the old LookGuid is needed to take its progress bars
    // away.
    ForEachView(
        [&](MonoMoveable& view)
        {
            view.RemoveOwnerProgress(LookGuid);
            view.ResendOwnerProgress(guid);
        });
    SetLookPlayer(guid);
    RefreshWorkingSounds();
}

void MonoMoveableManager::RefreshWorkingSounds()
{
    ForEachView(
        [](MonoMoveable& view)
        {
            if (auto* const container = dynamic_cast<MonoContainer*>(&view))
                container->RefreshWorkingSound();
        });
}

MonoPlayer* MonoMoveableManager::GetSelfPlayer() const
{
    return GetMonoMoveable<MonoPlayer>(SelfGuid);
}

MonoPlayer* MonoMoveableManager::GetLookPlayer() const
{
    return GetMonoMoveable<MonoPlayer>(LookGuid);
}

bool MonoMoveableManager::CheckLookSameTeam(int guid) const
{
    // Climbs from the object through its holders. With team A watched, a plate of no team passes
    // by itself, but fails if a chef of team B holds it. An unknown guid answers false.
    const AbstractMoveable* object = MoveableManager::Instance()->GetMoveable(guid);
    if (mFlagGodView || !object)
        return false;
    for (; object; object = object->Parent())
        if (object->GetTeam() != Team::NoTeam && object->GetTeam() != LookTeam)
            return false;
    return true;
}

void MonoMoveableManager::OnNewLuckyCatOrder(Order* order, int guid)
{
    // The handlers exist only between Initialize and Clear; calls from scripts outside that time
    // are ignored.
    if (mStationHandlers)
        mStationHandlers->OnNewLuckyCatOrder(order, guid);
}

void MonoMoveableManager::OnLuckyCatAnimator(int guid, int team, bool show)
{
    if (mStationHandlers)
        mStationHandlers->OnLuckyCatAnimator(guid, team, show);
}

void MonoMoveableManager::ResetPlayerAttachPointPosition(int guid, float x, float y, float z)
{
    if (MonoPlayer* const chef = Find<MonoPlayer>(guid))
        chef->ResetAttachPointPosition(x, y, z);
}

} // namespace brigade
