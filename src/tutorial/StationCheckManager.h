#pragma once

#include "events/Subscription.h"

#include <functional>
#include <map>
#include <vector>

namespace brigade
{

/// Runs a station's triggers whenever the local player presses the action button with that station selected.
class StationCheckManager
{
public:
    using Trigger = std::function<void()>;

    /// Starts listening to the button.
    void Init();
    /// Stops that, and removes all triggers.
    void Clear();

    /// A station's triggers run in the order in which they were added.
    void AddTrigger(int guid, Trigger action) { mDict[guid].push_back(std::move(action)); }
    void RemoveTrigger(int guid) { mDict.erase(guid); }
    void RemoveAllTrigger() { mDict.clear(); }

private:
    void OnPlayerOption();

    std::map<int, std::vector<Trigger>> mDict; ///< by station guid
    Subscription mButton;
};

} // namespace brigade
