/*
 * Sample notes for each seat when a stick step and a battle step were first seen; Between looks up
 * both times for the joystick commands in the served frames and sorts the differences.
 */
#include "support/online/DelayMeter.h"

#include "core/Clock.h"
#include "support/standin/ServedBattle.h"

#include <algorithm>
#include <stdexcept>

namespace brigade
{

void DelayMeter::Sample(const ClientStatus& status)
{
    if (!status.canInput)
        return;
    // try_emplace keeps the first time when a later sample shows the same step.
    mSeats.at(status.seat).sentAt.try_emplace(status.stickStep, Clock::RealTime());
    mSeats.at(status.seat).ranAt.try_emplace(status.step, Clock::RealTime());
}

DelayMeter::Delays DelayMeter::Between(const ServedBattle& battle, double from, double to) const
{
    constexpr int PredictedStep = 2; // among a stick command's arguments
    Delays delays;
    for (const ProtoPkg::BattleFrameNtf& frame : battle.Frames())
        for (const ProtoComm::MultiFightFrameData& entry : frame.battle_frame_data())
        {
            const auto& [sentAt, ranAt] = mSeats.at(entry.seat_index());
            // A client may run several steps between two samples: with 10 and 13 sampled, frame 11
            // takes the time of 13.
            const auto ran = ranAt.lower_bound(frame.frame());
            for (const ProtoComm::SingleCommand& command : entry.operate_command().cmds())
            {
                if (command.command_type() != ProtoComm::OPERATE_COMMAND_TYPE_JOYSTICK || ran == ranAt.end())
                    continue;
                const auto sent = sentAt.find(command.args(PredictedStep));
                if (sent != sentAt.end() && sent->second >= from && sent->second < to)
                    delays.sorted.push_back((ran->second - sent->second) * 1000);
            }
        }
    if (delays.sorted.size() < 5)
        throw std::runtime_error("too few commands");
    std::ranges::sort(delays.sorted);
    return delays;
}

} // namespace brigade
