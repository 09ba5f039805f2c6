#pragma once

#include "fixedpoint/FP.h"
#include "framework/scene/ComponentSingleton.h"
#include "tutorial/StationCheckManager.h"

#include <memory>

namespace brigade
{

class GateController;
class GraphRuntime;

/// Runs the stage's chart during a tutorial battle. It does so between the steps, and changes the simulation directly:
/// a tutorial is a local battle.
class TutorialManager : public PersistentComponentSingleton<TutorialManager>
{
public:
    /// How often a frame updates the chart, so that a chain of actions passes at once.
    static constexpr int UpdatesPerFrame = 10;

    /// Whether highlighting a station keeps the arrows that are shown.
    static inline bool MultiHighlightStation = false;
    /// The player skips the talks: none is shown, and none is waited for.
    static inline bool SkipDialog = false;
    static StationCheckManager StationCheckMgr;

    /// Whether the local chef gets the arrow over its head.
    bool ShowPlayerArrow = true;

    TutorialManager();
    ~TutorialManager() override;

    /// Starts the chart of GraphContent. Without a good one, which is logged, the battle goes on by itself.
    void StartTutorial();

    /// Steps the chart through a frame of so many seconds.
    void Update(FP dt);

    /// Undoes what the tutorial did; runs after every battle. A running action may cause it.
    void Clear() override;

    /// Reports a finished step to analytics and monitoring, when its log id is 1 or more.
    static void SaveStep(int id);

    /// Whether the chart has steps left.
    bool IsRunning() const;

    /// Null outside a tutorial.
    GateController* Gate() const { return mGate.get(); }

protected:
    void Update() override;

private:
    void EndChart();

    std::shared_ptr<GraphRuntime> mRuntime; ///< shared with a running update
    std::unique_ptr<GateController> mGate;
};

} // namespace brigade
