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
    CurFrame = frames.empty() ? 0 : static_cast<int>(mFrames.size()) + 1;
}

void ObserverRecording::RecordFrameData(const ProtoPkg::GetObserverBattleDataRsp& page)
{
    if (!page.match_info().empty())
        AddMatchInfo(page.match_info());
    const auto& frames = page.battle_frame_info_array();
    AddFrames(std::vector<std::string>(frames.begin(), frames.end()));
}

void ObserverRecording::RecordObserverBin()
{
    if (!RecordMatchInfo && !RecordFrame)
        return;

    ProtoPkg::GetObserverBattleDataRsp recording;
    recording.set_match_info(mMatchInfo);
    for (std::string& frame : mFrames)
        recording.add_battle_frame_info_array(std::move(frame));
    Clear();

    const std::string path = fmt::format("{}/ob/{}.bytes", ResManager::persistentDataPath(), GameRoom::Instance()->BattleUUID);
    Files::Write(path, recording.SerializeAsString());
}

void ObserverRecording::Clear()
{
    mMatchInfo.clear();
    mFrames.clear();
}

} // namespace brigade
