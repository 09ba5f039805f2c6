#pragma once

#include "core/Singleton.h"
#include "core/TypeName.h"
#include "view/base/MonoMoveable.h"
#include <map>
#include <memory>

namespace brigade
{

class MonoPlayer;
class Order;
class StationEventHandlers;
class ViewEventHandlers;

/// The registry and only owner of the views, by the guids of their battle objects. It also knows whose chef is the
/// local one and who is watched. Views must not register or release views from their Update or MonoClear.
class MonoMoveableManager : public Singleton<MonoMoveableManager>
{
public:
    using Views = std::map<int, std::unique_ptr<MonoMoveable>>;

    int LookGuid = 0; ///< the watched chef
    int SelfGuid = 0; ///< the local player's chef
    Team SelfTeam = Team::NoTeam;
    Team LookTeam = Team::NoTeam;

    MonoMoveableManager();
    ~MonoMoveableManager() override;

    /// Starts listening to the simulation, and finds the local chef.
    void Initialize();
    /// Clears and destroys all views.
    void Clear() override;
    /// Updates every view, once a frame.
    void Update();

    /// Registers a view, in place of any that its guid had, and resets it. Null is ignored.
    void AddMoveable(std::unique_ptr<MonoMoveable> view, KitchenUtensilState state = KitchenUtensilState::Idle);
    /// Unregisters a view, which lives on until FreeRemoved.
    void RemoveMoveable(int guid);
    /// Destroys the views that were removed.
    void FreeRemoved() { mRemoved.clear(); }
    const Views& All() const { return _monoMoveables; }

    /// The view of a guid when it is a T, else null; without a line in the log.
    template <class T = MonoMoveable>
    T* Find(int guid) const
    {
        return dynamic_cast<T*>(Lookup(guid));
    }

    /// The same, but a miss is logged as an error.
    template <class T>
    T* GetMonoMoveable(int guid) const
    {
        T* const view = Find<T>(guid);
        if (!view)
            LogMiss(guid, TypeName<T>());
        return view;
    }
    MonoMoveable* GetMonoMoveable(int guid) const;

    /// In god view nobody is watched, and every check but CheckSelfPlayer answers false.
    bool CheckGodView() const { return mFlagGodView; }
    /// Sets only the flag; ChangeGodView also switches the progress bars.
    void SetGodView(bool value) { mFlagGodView = value; }
    void ChangeGodView(bool value);
    void SetSelfPlayer(int guid);
    void SetLookPlayer(int guid);
    /// Watches another chef, and shows that chef's progress bars.
    void ChangeLookPlayer(int guid);
    MonoPlayer* GetSelfPlayer() const;
    MonoPlayer* GetLookPlayer() const;

    bool CheckSelfPlayer(int guid) const { return guid == SelfGuid; }
    bool CheckLookPlayer(int guid) const { return !mFlagGodView && guid == LookGuid; }
    bool CheckSelfSameTeam(Team team) const { return !mFlagGodView && team == SelfTeam; }
    bool CheckLookSameTeam(Team team) const { return !mFlagGodView && team == LookTeam; }
    /// Whether the object and all its holders are of the watched team or of none.
    bool CheckLookSameTeam(int guid) const;

    // For scripts
    void OnNewLuckyCatOrder(Order* order, int guid);
    void OnLuckyCatAnimator(int guid, int team, bool show);
    void ResetPlayerAttachPointPosition(int guid, float x, float y, float z);

private:
    /// Calls the function with each view. The listeners of a view's events may remove views meanwhile.
    template <class Function>
    void ForEachView(const Function& function);

    /// Lets those stations and utensils be heard that the watched team works with.
    void RefreshWorkingSounds();
    MonoMoveable* Lookup(int guid) const;
    void LogMiss(int guid, std::string_view wantedType) const;

    Views _monoMoveables;
    std::vector<std::unique_ptr<MonoMoveable>> mRemoved;
    std::unique_ptr<ViewEventHandlers> mHandlers;
    std::unique_ptr<StationEventHandlers> mStationHandlers;
    bool mFlagGodView = false;
};

} // namespace brigade
