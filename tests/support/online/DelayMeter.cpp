#include "support/online/DelayMeter.h"

#include "core/Clock.h"
#include "support/standin/ServedBattle.h"

#include <algorithm>
#include <stdexcept>

namespace brigade
{

void DelayMeter::Sample(const ClientStatus& status)
{
    mSentAt.try_emplace(status.stickStep, Clock::RealTime());
    mRanAt.try_emplace(status.step, Clock::RealTime());
}

DelayMeter::Delays DelayMeter::Between(const ServedBattle& battle, int seat, double from, double to) const
{
    constexpr int PredictedStep = 2; // among a stick command's arguments
    Delays delays;
    for (const ProtoPkg::BattleFrameNtf& frame : battle.Frames())
    {
        const auto ran = mRanAt.lower_bound(frame.frame());
        const auto& entries = frame.battle_frame_data();
        const auto entry = std::ranges::find(entries, seat, &ProtoComm::MultiFightFrameData::seat_index);
        if (ran == mRanAt.end() || entry == entries.end())
            continue;
        for (const ProtoComm::SingleCommand& command : entry->operate_command().cmds())
        {
            if (command.command_type() != ProtoComm::OPERATE_COMMAND_TYPE_JOYSTICK)
                continue;
            const auto sent = mSentAt.find(command.args(PredictedStep));
            if (sent != mSentAt.end() && sent->second >= from && sent->second < to)
                delays.sorted.push_back((ran->second - sent->second) * 1000);
        }
    }
    if (delays.sorted.size() < 5)
        throw std::runtime_error("too few commands");
    std::ranges::sort(delays.sorted);
    return delays;
}

} // namespace brigade
