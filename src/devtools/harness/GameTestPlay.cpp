/*
 * Lets the tester pause, resume or leave the running battle, with one button for the first two
 * whose label names what the next click does.
 */
#include "devtools/harness/GameTestPlay.h"

#include "battle/engine/EngineBattle.h"
#include "devtools/harness/Cheats.h"
#include "devtools/harness/GameTestManager.h"
#include "platform/ui/Label.h"

namespace brigade
{

GameTestPlay& GameTestPlay::CreateInstance(Transform& container)
{
    return Instantiate<GameTestPlay>(10000604, container);
}

void GameTestPlay::Start()
{
    SetButton(IsPause() ? "Resume" : "Pause");
    OnClick("PauseBattle", [this] { OnPauseClick(); });
    OnClick("ExitBattle", &OnExitClick);
}

bool GameTestPlay::IsPause()
{
    return EngineBattle::Instance()->Paused();
}

void GameTestPlay::OnPauseClick()
{
    // Has to come before the change, since it reads the old state: a running battle is about to be
    // paused, so the button becomes "Resume".
    SetButton(IsPause() ? "Pause" : "Resume");
    if (IsPause())
        GameTestManager::ResumeGame();
    else
        GameTestManager::PauseGame();
}

void GameTestPlay::OnExitClick()
{
    // A paused battle would never take the step that ends it.
    GameTestManager::ResumeGame();
    Cheats::EndBattle();
}

void GameTestPlay::SetButton(std::string label)
{
    Control<Label>("PauseLabel").text = std::move(label);
}

} // namespace brigade
