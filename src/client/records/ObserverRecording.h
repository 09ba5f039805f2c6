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

/// Collects the pages of an observed battle into one file, which can be watched again. The developers' download tool and
/// the scripts drive it by these names.
class ObserverRecording : public Singleton<ObserverRecording>
{
public:
    bool RecordMatchInfo = false; ///< the match is kept
    bool RecordFrame = false;     ///< the steps are kept
    bool GetFrameData = false;    ///< a download is running
    int CurFrame = 1;             ///< the next step to ask for; 0 once a page came back empty

    /// Keeps the serialized match.
    void AddMatchInfo(std::string_view matchInfo);

    /// Appends the serialized steps of a page.
    void AddFrames(std::span<const std::string> frames);

    /// Takes both from a page.
    void RecordFrameData(const ProtoPkg::GetObserverBattleDataRsp& page);

    /// While anything is being kept: writes it as one page to ob/<battle's uuid>.bytes in the writable folder, and forgets
    /// it.
    void RecordObserverBin();

    /// Forgets what was kept.
    void Clear() override;

private:
    std::string mMatchInfo;
    std::vector<std::string> mFrames;
};

} // namespace brigade
