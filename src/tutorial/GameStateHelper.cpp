/*
 * Keeps one current set of flags and a stack of saved sets, both static, so that a dialogue can
 * switch the controls and computer chefs off and bring back later what was on. PushAndHideAll
 * saves the set before HideAll clears it, and PopAndApply restores the set and switches on what it
 * holds. Controls are switched by events to the view, chefs through their AI component.
 */
#include "tutorial/GameStateHelper.h"

#include "battle/ai/decisions/AiComponent.h"
#include "battle/entities/player/Player.h"
#include "events/EventBus.h"
#include "events/EventViewToView.h"
#include "tutorial/TutorialHelper.h"

#include <algorithm>
#include <stdexcept>

namespace brigade
{

namespace
{

// In the order of StateName, whose values are the indexes here. The last character of an AI name
// must stay the chef's number.
constexpr std::array<std::string_view, 6> StateNames{"Joystick", "ButtonA", "ButtonB", "AI2", "AI3", "AI4"};

} // namespace

void GameStateHelper::Pop()
{
    // With nothing saved the current set stays, and PopAndApply then applies that one again.
    if (sStack.empty())
        return;
    sCurrent = sStack.back();
    sStack.pop_back();
}

StateName GameStateHelper::GetName(std::string_view name)
{
    const std::optional<StateName> found = FindName(name);
    if (!found)
        throw std::invalid_argument("There is no state " + std::string(name));
    return *found;
}

std::optional<StateName> GameStateHelper::FindName(std::string_view name)
{
    const auto found = std::ranges::find(StateNames, name);
    return found == StateNames.end() ? std::nullopt : std::optional(static_cast<StateName>(found - StateNames.begin()));
}

void GameStateHelper::ApplyGameState(StateName name, bool state)
{
    const std::string_view text = StateNames.at(static_cast<size_t>(name));
    // Relies on the controls coming before AI2 in the enum. AI3 goes to the second branch, where
    // '3' - '0' gives chef 3; a chef who is not there is passed over.
    if (name < StateName::AI2)
        EventManager.DispatchEvent(state ? EventViewToView::EVT_SHOW_UI_VIEW : EventViewToView::EVT_HIDE_UI_VIEW, text);
    else if (const Player* const chef = TutorialHelper::GetPlayer(text.back() - '0'))
        chef->AIComponent()->SetTutorialAiEnable(state);
}

void GameStateHelper::Apply()
{
    for (size_t element = 0; element < StateNames.size(); ++element)
        if (const auto name = static_cast<StateName>(element); sCurrent[name])
            ApplyGameState(name, true);
}

void GameStateHelper::HideAll()
{
    for (size_t element = 0; element < StateNames.size(); ++element)
    {
        ApplyGameState(static_cast<StateName>(element), false);
        SetState(static_cast<StateName>(element), false);
    }
}

void GameStateHelper::PushAndHideAll()
{
    Push();
    HideAll();
}

void GameStateHelper::PopAndApply()
{
    Pop();
    Apply();
}

void GameStateHelper::Clear()
{
    sStack.clear();
    sCurrent.Reset();
}

} // namespace brigade
