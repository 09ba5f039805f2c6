/*
 * Plays one stage with the seed, the random events, the mode and the robots fixed here, so that
 * its hash can be compared between runs.
 */
#include "support/battle/GoldenBattle.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

uint64_t PlayGoldenBattle(SampleTables& tables, Players players, RoomSetup setup, int steps)
{
    setup.seed = setup.stage;
    setup.randomEvents = true;
    setup.mode = LockStepMode::Replay;
    setup.robots = players == Players::Robots ? "0123" : "";
    const auto map = tables.MapOf(setup.stage);
    LocalBattle battle(map, setup);

    std::vector<Cook> cooks;
    // The fixed routines name stations of one kitchen; elsewhere the cooks act at random, each
    // with his own seed: with seed 7, seat 2 gets 9.
    if (players == Players::Cooks && setup.stage == Stages::ScoreRace)
        cooks = Cook::OfFirstKitchen(battle);
    else if (players == Players::Cooks)
        for (int seat = 0; seat < map.players_size(); ++seat)
            cooks.emplace_back(battle, seat, static_cast<unsigned>(setup.seed + seat));
    Cook::Play(battle, cooks, steps);
    return battle.Hash();
}

} // namespace brigade
