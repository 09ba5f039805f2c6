/*
 * Turns a stream of seeded random numbers into commands for one seat. Play first replaces the
 * pursuit when its deadline has come, then acts on the current one. NextPursuit draws kind,
 * deadline and direction together and may keep the old target, and these hold until the next draw,
 * so that one pursuit spans many calls of Play. The draws share one generator, hence an added or
 * moved draw changes what follows for the same seed.
 */
#include "support/battle/RandomChef.h"

#include "battle/engine/SimulationScope.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"

#include <array>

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
    using enum Pursuit;
    static constexpr std::array Choices{Station, Station, Station, Station, Station,
                                        Station, Stroll,  Stroll,  Rest,    Away};

    // The old pursuit is closed before mPursuit is overwritten, since nothing else tells that the
    // seat is still offline or its stick still held.
    if (mPursuit == Away)
        SendStatus(StatusCommandType::Online);
    if (mPursuit == Stroll)
        mBattle.Stick(mSeat, {});

    mPursuit = Choices[Below(Choices.size())];
    // A pursuit lasts at least one second and less than six.
    mDeadline = mBattle.Step() + Seconds(1) + Below(Seconds(5));
    mDirection = FPVector(Below(3) - 1, 0, Below(3) - 1).Normalized();
    if (Below(4) != 0) // often the same station again
        ChooseStation();
    if (mPursuit == Away)
        SendStatus(StatusCommandType::Offline);

    // An accident, as every client would see it.
    if (Below(30) == 0)
    {
        const SimulationScope step;
        mBattle.Chef(mSeat).OnDeath(DeathTriggerType::Trap);
    }
}

void RandomChef::ChooseStation()
{
    const auto stations = MoveableManager::Instance()->GetAllStation();
    const bool prefersLoose = Below(4) == 0;
    // If 50 draws find no loose station, the last one drawn stays the target; without stations the
    // former target stays.
    for (int attempt = 0; attempt < 50 && !stations.empty(); ++attempt)
    {
        const brigade::Station& station = *stations[Below(static_cast<int>(stations.size()))];
        mTarget = station.GetGuid();
        if (!prefersLoose || station.GetPlayerHandle() != PlayerHandle::None)
            return;
    }
}

void RandomChef::SendStatus(StatusCommandType status)
{
    mBattle.Send(mSeat, {.type = OperateCommandType::Status, .subType = static_cast<int>(status)});
}

void RandomChef::LoosenTables(PB_MapStationData::PB_MapStations& map)
{
    int tables = 0;
    for (auto& station : *map.mutable_stations())
    {
        // Other stations do not raise the count, because the condition ends before it. Of nine
        // tables, the third and ninth become Take and the sixth Push.
        if (static_cast<StationType>(station.stationtype()) != StationType::Table || ++tables % 3 != 0)
            continue;
        station.set_playerhandle(static_cast<int>(tables % 2 == 0 ? PlayerHandle::Push : PlayerHandle::Take));
        station.set_puttotable(true);
    }
}

} // namespace brigade
