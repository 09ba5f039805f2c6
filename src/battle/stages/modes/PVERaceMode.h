#pragma once

#include "battle/stages/modes/StarStageMode.h"

namespace RES
{
class PB_BMPVE;
}

namespace brigade
{

/// A stage of the story mode, which may have a story before and after its battle. One star wins.
class PVERaceMode : public StarStageMode
{
public:
    /// With a story, the clock stands until StartBattle.
    void Initialize(const DataFormula* data) override;

    void StartBattle() override;

    /// With a story and a star, the battle pauses until SetStoryDone, unless it has no views yet to show the story.
    bool SetDone() override;

    /// Ends the battle that has paused, and the one that has paused for its story also when the server has settled it
    /// meanwhile; does nothing at any other time.
    void SetStoryDone() override;

    void GameOver() override;
    void Clear() override;

    /// Reports to the battle server.
    void SendBattleResult();

    /// Reports to the game server, unless the local player only watches, and hands that message to the scripts.
    void SendGameResult() override;

    /// The stage's row of this mode; null after Clear.
    const RES::PB_BMPVE* GetPVEData() const { return mRow; }

    /// How long the battle lasts, in milliseconds.
    int GetBattleTime() const;

    /// Whether the opening story is over.
    bool HasStarted() const { return mStartStep != 0; }
    void SetHasStarted(bool started);
    /// The step in which it ended; 0 while it runs.
    int StartStep() const { return mStartStep; }

private:
    const RES::PB_BMPVE* mRow = nullptr;
    int mStartStep = 0;
    bool mTellsClosingStory = false;
};

} // namespace brigade
