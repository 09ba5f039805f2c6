/*
 * Connects the client's developer port to the debug console and the test harness. Constructing the
 * object registers component types, and AddConsole builds the objects under the boot object. The
 * other calls are forwarded to the harness through TellHarness, which looks up the current
 * instance each time.
 */
#include "devtools/DeveloperPorts.h"

#include "devtools/console/DebuggerComponent.h"
#include "devtools/console/GameInfoRecorderDebugTool.h"
#include "devtools/console/SkarnelWindow.h"
#include "devtools/harness/GameTestManager.h"
#include "platform/scene/ComponentTypes.h"
#include "platform/ui/Canvas.h"

namespace brigade
{

namespace
{

void TellHarness(void (GameTestManager::*operation)())
{
    // Looked up on each call rather than stored, so a request made while there is no harness does
    // nothing.
    if (GameTestManager* const harness = GameTestManager::Instance.Get())
        (harness->*operation)();
}

} // namespace

DeveloperPorts::DeveloperPorts()
{
    ComponentTypes::Register<GameInfoRecorderDebugTool>();
    ComponentTypes::Register<GameTestMain>();
    ComponentTypes::Register<GameTestOB>();
    ComponentTypes::Register<GameTestPlay>();
    ComponentTypes::Register<SelectItem>();
    ComponentTypes::Register<StageItem>();
}

void DeveloperPorts::AddConsole(SceneObject& boot)
{
    constexpr int AboveTheGame = 1000;
    boot.AddComponent<DebuggerComponent>();

    SceneObject& harness = SceneObject::Create("GameTestManager", &boot.GetTransform());
    // The high sorting order draws the harness above canvases with a lower one.
    harness.AddComponent<Canvas>().sortingOrder = AboveTheGame;
    harness.AddComponent<GameTestManager>();
}

void DeveloperPorts::ShowTestButton()
{
    TellHarness(&GameTestManager::ShowTestButton);
    // Runs whether or not a harness exists, unlike the call before it.
    SkarnelWindow::SetState();
}

void DeveloperPorts::StartBatchTest()
{
    TellHarness(&GameTestManager::StartBatchTest);
}

void DeveloperPorts::FeedReplay()
{
    TellHarness(&GameTestManager::FeedReplay);
}

void DeveloperPorts::CloseGameMain()
{
    TellHarness(&GameTestManager::CloseGameMain);
}

void DeveloperPorts::CloseGamePlay()
{
    TellHarness(&GameTestManager::CloseGamePlay);
}

} // namespace brigade
