#pragma once

#include "core/Singleton.h"

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace ProtoPkg
{
class GetObserverBattleDataRsp;
} // namespace ProtoPkg

namespace brigade
{

/// Collects the pages of an observed battle into one file, which can be watched again. The developers' download tool
/// and the scripts drive it by these names.
class ObserverRecording : public Singleton<ObserverRecording>
{
public:
    bool RecordMatchInfo = false; ///< the match is kept
    bool RecordFrame = false;     ///< the steps are kept
    bool GetFrameData = false;    ///< a download is running; an error of the server ends it
    int CurFrame = 1;             ///< the next step to ask for; 0 once a page came back empty

    /// Keeps the serialized match.
    void AddMatchInfo(std::string_view matchInfo);

    /// Appends the serialized steps of a page.
    void AddFrames(std::span<const std::string> frames);

    /// Takes both from a page.
    void RecordFrameData(const ProtoPkg::GetObserverBattleDataRsp& page);

    /// What is kept, as one serialized page; empty when nothing is.
    std::string RecordData() const;

    /// Replaces what is kept by a page.
    void SetRecordData(const ProtoPkg::GetObserverBattleDataRsp& page);

    /// While a switch is on: writes what is kept, if anything is, to the file of the room's BattleUUID, and forgets it.
    void RecordObserverBin();

    /// ob/<name>.bytes in the writable folder.
    static std::string PathOf(std::string_view name);

    /// Forgets what was kept.
    void Clear() override;

private:
    std::string mMatchInfo;
    std::vector<std::string> mFrames;
};

} // namespace brigade
