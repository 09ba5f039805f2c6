#pragma once

#include "devtools/harness/GameTestMain.h"
#include "devtools/harness/GameTestMainVo.h"
#include "devtools/harness/GameTestOB.h"
#include "devtools/harness/GameTestPlay.h"

#include <memory>
#include <queue>

namespace brigade
{

class Envelope;

/// The test harness: an overlay of cheats and of buttons that open its panels, and what must outlast those, the queue
/// of a batch test and the frames of a replay.
class GameTestManager : public HarnessPanel
{
public:
    /// Null without the switch "gm".
    static inline Handle<GameTestManager> Instance;

    /// The frames for the battle that is being loaded, when that is a replay.
    std::shared_ptr<const Envelope> OBTestFromFileFrame;

    /// Shows the overlay, once.
    void ShowTestButton();

    /// Replaces the batch, and starts it.
    void OnStartTestGame(std::queue<GameTestMainVo> battles);

    /// Starts the next battle of the batch in a moment, if there is one.
    void StartBatchTest();

    /// Hands a replay's frames to the battle, which must have been built.
    void FeedReplay();

    // The lobby or the battle has ended.
    void CloseGameMain();
    void CloseGamePlay();

    static void PauseGame();
    static void ResumeGame();

    // Each opens its panel, or closes it.
    void OnSceneListClick();
    void OnBattleOBClick();
    void OnSettingClick();

protected:
    void Awake() override;
    void Update() override;

private:
    Routine<> StartNextBattle();
    void ShowHighLightType();

    Handle<SceneObject> mInterFace;
    Handle<GameTestMain> mMainPanel;
    Handle<GameTestOB> mOBPanel;
    Handle<GameTestPlay> mPlayPanel;
    std::queue<GameTestMainVo> mDataQueue;
    bool OBTestFromFile = false; ///< the running battle is a replay
};

} // namespace brigade
