#pragma once

#include "battle/entities/player/PlayerStates.h"
#include "battle/types/PlayerStateLayer.h"
#include "battle/types/StateTransitionMode.h"

#include <array>
#include <span>
#include <vector>

namespace brigade
{

/// A chef's states, in four layers that have one current state each. The player-state table says how a requested state
/// relates to the current one of its layer. What the states do is in PlayerStates.
class PlayerStateMachine
{
public:
    explicit PlayerStateMachine(Player& owner);

    /// Asks for a state; false when it is restricted or ignored.
    bool Transition2State(PlayerStateType type, const OptionalStateData& data);
    /// Leaves a state that is entered; its layer falls back to the top of its stack.
    void ExitState(PlayerStateType type);
    void ExitLayerCurrentState(PlayerStateLayer layer) { ExitState(GetCurrentState(layer)); }
    /// Replaces the data of a state that is entered.
    void UpdateStateData(PlayerStateType type, const OptionalStateData& data);
    /// Leaves every state but Serve whose counter, indexed by type, is above 0.
    void RestraintState(std::span<const int> labels);

    /// Whether a state is entered, if only paused.
    bool CheckStateActived(PlayerStateType type) const { return IsState(type) && GetState(type).entered; }
    /// Invalid when the layer has none.
    PlayerStateType GetCurrentState(PlayerStateLayer layer) const;

    /// Steps the current states; a chef without any becomes idle.
    void Update(FP deltaTime);
    /// Announces the current states to a new view.
    void EnterCurrentState();
    /// Leaves all states, without falling back to any.
    void Reset();
    /// Forgets all states without leaving them: nothing is told or traced.
    void Destroy();

private:
    static constexpr int StateCount = static_cast<int>(PlayerStateType::Fishing) + 1;

    struct State
    {
        bool entered = false;
        bool ableUpdate = false;
        StateTransitionMode preTransitionMode = StateTransitionMode::Invalid; ///< how it came onto the stack
        OptionalStateData data;
    };

    struct Layer
    {
        PlayerStateType current = PlayerStateType::Invalid;
        std::vector<PlayerStateType> stack; ///< suspended and waiting states, the top last
    };

    /// Whether a state that is left hands its layer back to the stack.
    enum class Fallback
    {
        No,
        Yes
    };

    struct ModeTable;

    static bool IsState(PlayerStateType type)
    {
        return type > PlayerStateType::Invalid && static_cast<int>(type) < StateCount;
    }
    State& GetState(PlayerStateType type) { return mStates[static_cast<size_t>(type)]; }
    const State& GetState(PlayerStateType type) const { return mStates[static_cast<size_t>(type)]; }
    Layer& GetStateLayer(PlayerStateType type);

    StateTransitionMode GetTransitionMode(PlayerStateType current, PlayerStateType next) const;
    void OtherLayerHandle(PlayerStateType next);
    void TransitionModeHandle(StateTransitionMode mode, PlayerStateType next, const OptionalStateData& data);
    void PushState(PlayerStateType type, StateTransitionMode mode);
    void Enter(PlayerStateType type);
    void Exit(PlayerStateType type, Fallback fallback);
    void OnPostExitHandle(PlayerStateType type);

    Player& mOwner;
    PlayerStates mBehaviour;
    std::array<State, StateCount> mStates;
    std::array<Layer, 4> mLayers; ///< Moveless, Action, Move, Morph
};

} // namespace brigade
