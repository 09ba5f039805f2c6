#pragma once

#include "devtools/harness/HarnessPanel.h"

#include <cstdint>
#include <string>

namespace brigade
{

struct MatchInfo;

/// The observer panel: watch a battle by its uid, replay one from a file, download one into a file, and choose whether
/// watched battles are recorded.
class GameTestOB : public HarnessPanel
{
public:
    static GameTestOB& CreateInstanceOB(Transform& container);

    /// Fills the battle room for a replay; GameRoom::SetTeamMateData must follow.
    static void MakeLocalMatchInfo(const MatchInfo& matchInfo);

    void OnStart1(); ///< watches
    void OnStart2(); ///< replays
    void OnStart3(); ///< downloads

    /// Gives up a download that runs.
    void Close() override;

protected:
    void Start() override;
    void OnDestroy() override { EndDownload(); }

private:
    void OnInput(std::string_view field, std::function<void(const std::string&)> action);
    void OnSwitch(std::string_view toggle, bool& value);
    void OnBattleUidChanged1(const std::string& text);
    void OnPlayerIndexChanged1(const std::string& text);
    void OnBattleUidChanged2(const std::string& text);

    Routine<> GetBattleData(uint64_t battleUid);
    void EndDownload();

    uint64_t TargetBattleUid1 = 0;
    int TargetPlayerIndex1 = 0; ///< -1 when it is none of 0 to 4
    std::string TargetFileName;
    uint64_t TargetBattleUid2 = 0;
    bool mIsDownloading = false;
};

} // namespace brigade
