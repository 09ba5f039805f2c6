/*
 * Runs the chef's states in layers, so that he can serve and run at once. Transition2State looks
 * up how the requested state treats the current one of its layer, ends states in conflicting
 * layers, then replaces, stacks, overlays, queues or merely updates data. Leaving a state calls
 * its behaviour and, with fallback, lets the layer's stack supply the next one. A stacked state's
 * preTransitionMode tells how it got there and so how it comes back. Update requests Idle when no
 * layer holds a state.
 */
#include "battle/entities/player/PlayerStateMachine.h"

#include "battle/entities/player/Player.h"
#include "battle/tables/TableCache.h"
#include "core/Debugger.h"

#include "player_state.pb.h"

namespace brigade
{
namespace
{

// A layer has one current state at a time. A state not listed here, such as Cut, Wash or Idle,
// falls into Moveless and so excludes acting and moving.
PlayerStateLayer LayerOf(PlayerStateType type)
{
    switch (type)
    {
    case PlayerStateType::Serve:
    case PlayerStateType::Push:
    case PlayerStateType::Skill:
        return PlayerStateLayer::Action;
    case PlayerStateType::Run:
    case PlayerStateType::Dash:
        return PlayerStateLayer::Move;
    case PlayerStateType::Morph:
        return PlayerStateLayer::Morph;
    default:
        return PlayerStateLayer::Moveless;
    }
}

/// A record that no state takes, or whose state has ended, is traced.
void TraceRelease(const OptionalStateData& data)
{
    if (data)
        EvolutionManager::LogTrack(TraceId::StateDataRelease);
}

} // namespace

/// The player-state table as a matrix, by the current and the requested state.
struct PlayerStateMachine::ModeTable
{
    ModeTable()
    {
        for (const RES::PB_Player_State& row : DataManager::Instance()->GetIntALL<RES::PB_Player_State>())
        {
            // Backwards, since the first entry for a state counts.
            for (auto entry = row.state_data().rbegin(); entry != row.state_data().rend(); ++entry)
            {
                if (IsState(PlayerStateType{row.state_key()}) && IsState(PlayerStateType{entry->state_type()}))
                    modes[row.state_key()][entry->state_type()] = static_cast<StateTransitionMode>(entry->mode());
            }
        }
    }

    StateTransitionMode modes[StateCount][StateCount] = {};
};

PlayerStateMachine::PlayerStateMachine(Player& owner) : mOwner(owner), mBehaviour(owner)
{
    // PushState keeps a state on the stack at most once, so this capacity is enough and pushing
    // does not reallocate.
    for (Layer& layer : mLayers)
        layer.stack.reserve(StateCount);
}

// True means the request was accepted, not that the state is current: with Await it may merely
// wait on the stack. The mode is settled before other layers are touched, so a refused request
// leaves the states as they are.
bool PlayerStateMachine::Transition2State(PlayerStateType type, const OptionalStateData& data)
{
    const bool allowed = IsState(type) && mOwner.AbleTransitionState(type);
    const auto mode = allowed ? GetTransitionMode(GetStateLayer(type).current, type) : StateTransitionMode::Ignore;
    if (mode == StateTransitionMode::Ignore)
    {
        TraceRelease(data);
        return false;
    }

    EvolutionManager::LogTrack(TraceId::StateTransition, mOwner.GetGuid(), type);
    OtherLayerHandle(type);
    TransitionModeHandle(mode, type, data);
    return true;
}

void PlayerStateMachine::ExitState(PlayerStateType type)
{
    Exit(type, Fallback::Yes);
}

void PlayerStateMachine::UpdateStateData(PlayerStateType type, const OptionalStateData& data)
{
    if (CheckStateActived(type))
        GetState(type).data = data;
    else
        TraceRelease(data);
}

// The position in labels is the state's number: {0, 1, 0, 2} ends states 1 and 3, unless one of
// them is Serve, which is exempt.
void PlayerStateMachine::RestraintState(std::span<const int> labels)
{
    for (int index = 0; index < std::ssize(labels); ++index)
    {
        const PlayerStateType type{index};
        if (type != PlayerStateType::Serve && labels[index] > 0)
            ExitState(type);
    }
}

PlayerStateType PlayerStateMachine::GetCurrentState(PlayerStateLayer layer) const
{
    // Layers count from 1. A value of 0 wraps to the largest size_t, fails the bound below and
    // yields Invalid.
    const size_t index = static_cast<size_t>(layer) - 1;
    return index < mLayers.size() ? mLayers[index].current : PlayerStateType::Invalid;
}

void PlayerStateMachine::Update(FP deltaTime)
{
    bool hasState = false;
    for (const Layer& layer : mLayers)
    {
        if (const State& state = GetState(layer.current); state.ableUpdate)
            mBehaviour.OnUpdate(layer.current, state.data, deltaTime);
        hasState |= layer.current != PlayerStateType::Invalid;
    }
    if (!hasState)
        Transition2State(PlayerStateType::Idle, {});
}

void PlayerStateMachine::EnterCurrentState()
{
    for (const Layer& layer : mLayers)
    {
        if (layer.current != PlayerStateType::Invalid)
            mBehaviour.Rebuild(layer.current, GetState(layer.current).data);
    }
}

// States that are still active get their OnExit, the stacked ones first. Fallback is off, or
// leaving the current state would bring back another from the stack.
void PlayerStateMachine::Reset()
{
    EvolutionManager::LogTrack(TraceId::StateMachineReset);
    for (Layer& layer : mLayers)
    {
        EvolutionManager::LogTrack(TraceId::StateLayerReset);
        for (size_t i = 0; i < layer.stack.size(); ++i)
            Exit(layer.stack[i], Fallback::No);
        layer.stack.clear();
        Exit(layer.current, Fallback::No);
        layer.current = PlayerStateType::Invalid;
    }
}

// Unlike Reset, this forgets the states without calling OnExit.
void PlayerStateMachine::Destroy()
{
    mStates = {};
    for (Layer& layer : mLayers)
    {
        layer.current = PlayerStateType::Invalid;
        layer.stack.clear();
    }
    mBehaviour.Clear();
}

PlayerStateMachine::Layer& PlayerStateMachine::GetStateLayer(PlayerStateType type)
{
    return mLayers[static_cast<size_t>(LayerOf(type)) - 1];
}

StateTransitionMode PlayerStateMachine::GetTransitionMode(PlayerStateType current, PlayerStateType next) const
{
    // It became current without being entered, so this request is the first that can.
    if (next == current && !CheckStateActived(current))
        return StateTransitionMode::Replace;

    const auto mode = TableCache<ModeTable>::Get().modes[static_cast<size_t>(current)][static_cast<size_t>(next)];
    if (mode != StateTransitionMode::Invalid)
        return mode;
    // Where the table leaves the mode Invalid, a repeated request is ignored and a different state
    // replaces the current one.
    return next == current ? StateTransitionMode::Ignore : StateTransitionMode::Replace;
}

// Moveless cannot coexist with Action or Move, so entering one side ends the other. A Morph
// request ends Moveless too, but a Moveless request leaves Morph alone.
void PlayerStateMachine::OtherLayerHandle(PlayerStateType next)
{
    if (LayerOf(next) != PlayerStateLayer::Moveless)
    {
        ExitLayerCurrentState(PlayerStateLayer::Moveless);
        return;
    }
    ExitLayerCurrentState(PlayerStateLayer::Action);
    ExitLayerCurrentState(PlayerStateLayer::Move);
}

void PlayerStateMachine::TransitionModeHandle(StateTransitionMode mode, PlayerStateType next,
                                              const OptionalStateData& data)
{
    Layer& layer = GetStateLayer(next);
    const PlayerStateType current = layer.current;
    // An empty layer has nothing to stack or update, so the mode becomes Replace. Replacing leaves
    // the stack as it is: if B overlays A and C then replaces B, leaving C brings back A.
    switch (current == PlayerStateType::Invalid ? StateTransitionMode::Replace : mode)
    {
    case StateTransitionMode::Replace:
        Exit(current, Fallback::No);
        break;
    case StateTransitionMode::Flyback:
        Exit(current, Fallback::No);
        // Must follow Exit, which resets preTransitionMode and would wipe the mode noted here.
        PushState(current, mode);
        break;
    case StateTransitionMode::Overlay:
        // The covered state stays entered and keeps its data; it only stops updating until it is
        // uncovered.
        GetState(current).ableUpdate = false;
        PushState(current, mode);
        break;
    case StateTransitionMode::Update:
        GetState(current).data = data;
        return;
    case StateTransitionMode::Await:
        // The data waits with the state until it is popped and entered.
        GetState(next).data = data;
        PushState(next, mode);
        return;
    default:
        return;
    }

    layer.current = next;
    GetState(next).data = data;
    Enter(next);
}

void PlayerStateMachine::PushState(PlayerStateType type, StateTransitionMode mode)
{
    GetState(type).preTransitionMode = mode;
    std::vector<PlayerStateType>& stack = GetStateLayer(type).stack;
    std::erase(stack, type);
    stack.push_back(type);
}

void PlayerStateMachine::Enter(PlayerStateType type)
{
    State& state = GetState(type);
    state.entered = true;
    state.ableUpdate = true;
    mBehaviour.OnEnter(type, state.data);
}

// The flags are cleared before OnExit, so a nested exit of the same state returns at once. With
// Fallback::No the layer's current still names the state just left, and the caller has to
// overwrite it.
void PlayerStateMachine::Exit(PlayerStateType type, Fallback fallback)
{
    if (!CheckStateActived(type))
        return;
    State& state = GetState(type);
    state.entered = false;
    state.ableUpdate = false;
    mBehaviour.OnExit(type, state.data);
    if (fallback == Fallback::Yes)
        OnPostExitHandle(type);

    TraceRelease(state.data);
    state.data.reset();
    state.preTransitionMode = StateTransitionMode::Invalid;
}

void PlayerStateMachine::OnPostExitHandle(PlayerStateType type)
{
    Layer& layer = GetStateLayer(type);
    // A state left while stacked stays on the stack, with its mode reset to Invalid. If B overlays
    // A and A is left first, leaving B makes A current but not entered, and the next request for A
    // enters it through Replace.
    if (type != layer.current)
        return;
    if (layer.stack.empty())
    {
        layer.current = PlayerStateType::Invalid;
        return;
    }

    layer.current = layer.stack.back();
    layer.stack.pop_back();
    State& state = GetState(layer.current);
    switch (state.preTransitionMode)
    {
    case StateTransitionMode::Invalid:
        // It was left while it lay on the stack. It becomes current without being entered, as on other clients.
        break;
    case StateTransitionMode::Flyback:
    case StateTransitionMode::Await:
        Enter(layer.current);
        break;
    case StateTransitionMode::Overlay:
        state.ableUpdate = true;
        break;
    default:
        Debugger::LogError("Error with transition mode in pop-up stack, layer = {0}, mode = {1}",
                           static_cast<int>(LayerOf(type)), static_cast<int>(state.preTransitionMode));
    }
}

} // namespace brigade
