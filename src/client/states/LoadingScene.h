#pragma once

#include "client/states/AsynchronisedTask.h"
#include "events/Subscription.h"
#include "framework/scene/ComponentSingleton.h"

#include <vector>

namespace brigade
{

/// Runs a loading: reads the stage's tables, loads the pending state's scene and begins that state, preloads, and for
/// a battle waits until it has caught up and builds its views. A loading that fails ends in a tip and the lobby, or
/// where that is what failed in a dialog that quits.
class LoadingScene : public SceneComponentSingleton<LoadingScene>
{
public:
    float LoadValue = 0; ///< the progress, from 0 to 1

    /// Opens the scripts' loading panel, and begins in the next frame. Cancels a loading that is running.
    void StartLoad();
    void StopLoad();

    /// From the first task on; so not yet in the frame of StartLoad.
    bool IsLoading() const { return mIsLoading; }

    /// Whether the battle is ready here, and the server has yet to start it.
    bool IsWaitingForPlayers() const;

    /// The index of the current task.
    int Step() const { return mStep; }

    /// Ends the current task and starts that one; beyond the last, stops.
    void SetStep(int step);

    /// The weighted progress of all tasks.
    float GetTaskProcess() const;

    /// The first task; it moves the list on.
    void TaskReadDbTables();

    /// Not implemented: throws std::logic_error.
    void Clear() override;

protected:
    void Update() override;

private:
    Routine<> CoInitTask();
    void InitTask();

    /// Runs an action of the current task; an exception fails the loading. False when that loading is over.
    bool RunAction(std::function<void()> AsynchronisedTask::*which);

    void TaskLoadScene();
    void PollScene();
    void BeginGameLogic();
    void TaskPreloadResource() { StartRoutine(CoPreloadResource()); }
    Routine<> CoPreloadResource();
    void PollBattle();
    void AskForFirstStep();
    void BuildBattleView();

    // What the battle server hears of the progress.
    void LoadingProgress();
    void SendLoadingProgress(int percent);
    void SendCompleteProgress() { SendLoadingProgress(100); }

    void Fail(std::string_view tipKey);
    void OnLostBattleConnect();
    static int GetNextStageId();

    std::vector<AsynchronisedTask> mTasks;
    int mStep = 0;
    bool mIsLoading = false;
    bool mLeadsToBattle = false;
    int mRun = 0;          ///< changes whenever a loading starts or stops
    float mProgress = 0;   ///< of the current task
    int mReportValue = 0;  ///< the last percentage sent
    float mTime = 0;       ///< since the last report was due
    float mWaitTime = 0;   ///< for the battle's first step
    double mStartTime = 0; ///< real time
    int mReloadCount = 0;  ///< the steps that the battle was behind at first
    std::shared_ptr<const SceneLoading> mOps;
    Subscription mLostConnection; ///< for the whole loading: the views listen only once they are built
};

} // namespace brigade
