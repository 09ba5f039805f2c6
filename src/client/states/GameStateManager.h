#pragma once

#include "battle/engine/LockStepMode.h"
#include "client/states/GameState.h"
#include "core/Singleton.h"

#include <memory>

namespace brigade
{

/// Holds the current, the previous and the pending state, and performs every change. A state's exit and entry run
/// inside the call, and may ask for another change.
class GameStateManager : public Singleton<GameStateManager>
{
public:
    using State = std::shared_ptr<GameState>;

    /// Ends the current state and begins a new T, with `hasLoading` by way of the loading state.
    template <class T>
    void ChangeState(bool hasLoading)
    {
        ChangeState(std::make_shared<T>(), hasLoading);
    }

    /// Ends the loading state and begins the pending one, if there is one. Before its first task, a loading goes on: it
    /// still has to close what the state before had open.
    void ChangeNextState();

    void ChangeState2GameMain();

    /// The room must be filled first.
    void ChangeState2GamePlay(LockStepMode lockMode);
    void ChangeState2GameRestaurant();

    /// The current state if it is a T; else null.
    template <class T>
    T* GetState() const
    {
        return dynamic_cast<T*>(mCurState.get());
    }

    template <class T>
    bool IsState() const
    {
        return GetState<T>() != nullptr;
    }

    template <class T>
    bool IsLastState() const
    {
        return dynamic_cast<T*>(mLastState.get()) != nullptr;
    }

    template <class T>
    bool IsNextState() const
    {
        return dynamic_cast<T*>(mNextState.get()) != nullptr;
    }

    /// The state that was left last; never the loading state.
    State GetLastState() const { return mLastState; }
    State GetCurState() const { return mCurState; }

    /// The state that is being loaded, until its entry has returned.
    State GetNextState() const { return mNextState; }

    // Which loading is running.
    bool FromGamePlay2GameMain() const;
    bool FromGameMain2GamePlay() const;
    bool IsGo2GamePlay() const;

    /// Ends the current state and forgets all three, when the application ends.
    void Shutdown();

    /// Not implemented: throws std::logic_error.
    void Clear() override;

private:
    void ChangeState(State state, bool hasLoading);
    void Begin(State state);

    State mLastState;
    State mCurState;
    State mNextState;
};

} // namespace brigade
