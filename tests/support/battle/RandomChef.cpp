#include "support/battle/RandomChef.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

void RandomChef::Play()
{
    if (mBattle.Step() % 2 != 0)
        return;
    if (mBattle.Step() >= mDeadline)
        NextPursuit();

    // Like the client, which sends nothing for a chef who cannot move.
    if (!mBattle.Chef(mSeat).CheckCanMove())
        return;
    if (mPursuit == Pursuit::Stroll)
    {
        mBattle.Stick(mSeat, mDirection);
        if (Below(20) == 0)
            mBattle.Click(mSeat);
    }
    if (mPursuit != Pursuit::Station)
        return;
    const Station* const station = MoveableManager::Instance()->Get<Station>(mTarget);
    if (station && mWalker.Approach(*station) && Below(8) == 0)
        mBattle.Click(mSeat, Below(2) == 0 ? mTarget : 0);
}

void RandomChef::NextPursuit()
{
    if (mPursuit == Pursuit::Away)
        mBattle.Send(mSeat, {.type = OperateCommandType::Status, .subType = int(StatusCommandType::Online)});
    if (mPursuit == Pursuit::Stroll)
        mBattle.Stick(mSeat, {});

    const int choice = Below(20);
    mPursuit = choice < 12   ? Pursuit::Station
               : choice < 16 ? Pursuit::Stroll
               : choice < 18 ? Pursuit::Rest
                             : Pursuit::Away;
    if (Below(30) == 0)
        mBattle.Chef(mSeat).OnDeath(DeathTriggerType::Trap);
    mDeadline = mBattle.Step() + Seconds(1) + Below(Seconds(mPursuit == Pursuit::Stroll ? 2 : 6));
    mDirection = FPVector(Below(3) - 1, 0, Below(3) - 1).Normalized();
    if (mPursuit == Pursuit::Away)
        mBattle.Send(mSeat, {.type = OperateCommandType::Status, .subType = int(StatusCommandType::Offline)});

    // Often the same station again, and every fourth time one that can be moved, if there is any.
    const auto stations = MoveableManager::Instance()->GetAllStation();
    if (stations.empty() || Below(4) == 0)
        return;
    const bool wantsLoose = Below(4) == 0;
    for (int attempt = 0; attempt < 50; ++attempt)
    {
        const Station& station = *stations[Below(static_cast<int>(stations.size()))];
        mTarget = station.GetGuid();
        if (!wantsLoose || station.GetPlayerHandle() != PlayerHandle::None)
            break;
    }
}

void RandomChef::LoosenTables(PB_MapStationData::PB_MapStations& map)
{
    int tables = 0;
    for (auto& station : *map.mutable_stations())
    {
        if (static_cast<StationType>(station.stationtype()) != StationType::Table || ++tables % 3 != 0)
            continue;
        station.set_playerhandle(static_cast<int>(tables % 2 == 0 ? PlayerHandle::Push : PlayerHandle::Take));
        station.set_puttotable(true);
    }
}

} // namespace brigade
