/*
 * Loads a saved battle and checks that it can be played before any of it reaches the room or the
 * engine. Read goes from the name to the bytes, the page and the match, then tests the match
 * against the tables and the frames for gaps. What passes is reshaped into a closing page without
 * a match, ready for the handler of server answers.
 */
#include "devtools/harness/ReplayFile.h"

#include "client/records/ObserverRecording.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "platform/io/Files.h"
#include "protocol/BattleCodec.h"
#include "protocol/Envelope.h"

#include <algorithm>

#include "battleinfo.pb.h"
#include "chef.pb.h"
#include "msg.pb.h"

namespace brigade
{

namespace
{

/// Why the room cannot be filled from the match; empty when it can.
std::string FaultOfMatch(const MatchInfo& match)
{
    DataManager& tables = *DataManager::Instance();
    if (!tables.Has<RES::PB_BattleInfo>(match.battleId))
        return fmt::format("there is no stage {}", match.battleId);
    if (match.members.empty())
        return "nobody fights";
    for (const MatchMember& member : match.members)
        if (!tables.Has<RES::PB_HeroProp>(member.heroId) || !tables.Has<RES::PB_HeroSkinProp>(member.skinId))
            return fmt::format("there is no hero {} with the skin {}", member.heroId, member.skinId);
    return {};
}

/// Why the battle cannot be run through the frames; empty when it can. A frame may come twice, but none may lack.
std::string FaultOfFrames(const ProtoPkg::GetObserverBattleDataRsp& page, int chefCount)
{
    // Holds the highest step so far. Steps 1, 2, 2, 3 pass, while 1, 3 is refused because 3 is
    // above 1 + 1. The first frame must therefore be step 1.
    int last = 0;
    BattleFrame frame;
    for (const std::string& bytes : page.battle_frame_info_array())
    {
        if (!BattleCodec::DecodeFrame(bytes, chefCount, frame) || frame.step < 1 || frame.step > last + 1)
            return fmt::format("the frame after {} is malformed or missing", last);
        last = std::max(last, frame.step);
    }
    return last == 0 ? "it has no frames" : "";
}

std::nullopt_t RefuseReplay(const std::string& name, const std::string& fault)
{
    Debugger::LogError("The replay {0} is refused: {1}", name, fault);
    return std::nullopt;
}

} // namespace

std::optional<ReplayFile> ReplayFile::Read(const std::string& name)
{
    constexpr int64_t LongestBattle = 18000;

    // The explicit length of 3 makes the zero byte one of the forbidden characters; without it the
    // literal would end there.
    if (name.find_first_of(std::string_view("/\\\0", 3)) != std::string::npos)
        return RefuseReplay(name, "its name is a path");
    const std::string path = ObserverRecording::PathOf(name);
    const std::optional<std::string> bytes = Files::Exists(path) ? Files::Read(path) : std::nullopt;
    if (!bytes)
        return std::nullopt;

    // The page is a reference into this envelope, so parsing and the later edits change the
    // message that is returned.
    const auto msg = std::make_shared<Envelope>(ProtoPkg::CSBody::kGetObserverBattleDataRsp);
    ProtoPkg::GetObserverBattleDataRsp& page = *msg->Body().mutable_get_observer_battle_data_rsp();
    std::optional<MatchInfo> match;
    if (page.ParseFromString(*bytes))
        match = BattleCodec::DecodeMatch(page.match_info());
    if (!match)
        return RefuseReplay(name, "it holds no match");
    // Both checks run before the loop looks at either, so FaultOfFrames also runs for a match
    // without members, with a count of 0. A fault of the match is reported first.
    for (const std::string& fault : {FaultOfMatch(*match), FaultOfFrames(page, std::ssize(match->members))})
        if (!fault.empty())
            return RefuseReplay(name, fault);

    // The handler takes frames only from a page without a match.
    page.clear_match_info();
    page.set_end_timestamp(match->startTime + LongestBattle);
    page.set_frame_end(true);
    return ReplayFile{std::move(*match), msg};
}

} // namespace brigade
