#pragma once

#include <array>
#include <optional>
#include <string_view>
#include <vector>

namespace brigade
{

/// What a dialogue switches off while it is shown: the controls, and the computer chefs 2 to 4.
enum class StateName : int
{
    Joystick = 0,
    ButtonA = 1,
    ButtonB = 2,
    AI2 = 3,
    AI3 = 4,
    AI4 = 5,
    Max_Number = 6 ///< their count
};

/// Which of them are on.
class UiState
{
public:
    /// Throws std::out_of_range for a name that is no element.
    bool& operator[](StateName name) { return mState.at(static_cast<size_t>(name)); }
    void Reset() { mState = {}; }

private:
    std::array<bool, static_cast<size_t>(StateName::Max_Number)> mState{};
};

/// Remembers which controls and computer chefs a chart has switched on, across dialogues that switch all off.
class GameStateHelper
{
public:
    /// Saves the current set.
    static void Push() { sStack.push_back(sCurrent); }
    /// The last saved set, if there is one, becomes the current one.
    static void Pop();

    /// Only changes the current set: nothing is shown or hidden.
    static void SetState(StateName name, bool state) { sCurrent[name] = state; }
    static void SetState(std::string_view name, bool state) { SetState(GetName(name), state); }

    /// The element of a name; throws std::invalid_argument when there is none.
    static StateName GetName(std::string_view name);
    static std::optional<StateName> FindName(std::string_view name);

    /// Switches one element, whatever the current set says.
    static void ApplyGameState(StateName name, bool state);
    /// Switches on what the current set has on; it never hides.
    static void Apply();
    /// Switches all off, in the current set too.
    static void HideAll();

    static void PushAndHideAll();
    static void PopAndApply();
    static void Clear();

private:
    static inline std::vector<UiState> sStack;
    static inline UiState sCurrent;
};

} // namespace brigade
