/*
 * Gathers the match and its steps in memory and writes them out as one GetObserverBattleDataRsp
 * message. RecordFrameData splits a page between AddMatchInfo and AddFrames, each of which obeys
 * its own switch. RecordObserverBin then serializes, writes and clears, while SetRecordData
 * replaces the kept data whatever the switches say.
 */
#include "client/records/ObserverRecording.h"

#include "battle/engine/room/GameRoom.h"
#include "framework/resources/ResManager.h"
#include "platform/io/Files.h"

#include <fmt/core.h>

#include "cs_observer.pb.h"

namespace brigade
{

void ObserverRecording::AddMatchInfo(std::string_view matchInfo)
{
    if (RecordMatchInfo)
        mMatchInfo = matchInfo;
}

void ObserverRecording::AddFrames(std::span<const std::string> frames)
{
    if (!RecordFrame)
        return;
    mFrames.insert(mFrames.end(), frames.begin(), frames.end());
    // One past the number of kept steps: 40 kept and a page of 20 give 61.
    CurFrame = frames.empty() ? 0 : static_cast<int>(mFrames.size()) + 1;
}

void ObserverRecording::RecordFrameData(const ProtoPkg::GetObserverBattleDataRsp& page)
{
    // A page without a match leaves the one kept earlier in place.
    if (!page.match_info().empty())
        AddMatchInfo(page.match_info());
    const auto& frames = page.battle_frame_info_array();
    // The span needs strings that lie side by side, which the repeated field does not offer, hence
    // the copy.
    AddFrames(std::vector<std::string>(frames.begin(), frames.end()));
}

std::string ObserverRecording::RecordData() const
{
    ProtoPkg::GetObserverBattleDataRsp page;
    page.set_match_info(mMatchInfo);
    page.mutable_battle_frame_info_array()->Add(mFrames.begin(), mFrames.end());
    return page.SerializeAsString();
}

void ObserverRecording::SetRecordData(const ProtoPkg::GetObserverBattleDataRsp& page)
{
    mMatchInfo = page.match_info();
    mFrames.assign(page.battle_frame_info_array().begin(), page.battle_frame_info_array().end());
}

void ObserverRecording::RecordObserverBin()
{
    if (!RecordMatchInfo && !RecordFrame)
        return;
    const std::string bytes = RecordData();
    if (!bytes.empty())
        Files::Write(PathOf(std::to_string(GameRoom::Instance()->BattleUUID)), bytes);
    // Kept after a failure, it would become a part of the next battle's file.
    Clear();
}

std::string ObserverRecording::PathOf(std::string_view name)
{
    return fmt::format("{}/ob/{}.bytes", ResManager::persistentDataPath(), name);
}

// The switches and CurFrame keep their values.
void ObserverRecording::Clear()
{
    mMatchInfo.clear();
    mFrames.clear();
}

} // namespace brigade
