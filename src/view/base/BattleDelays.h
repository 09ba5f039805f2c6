#pragma once

#include "core/Singleton.h"
#include "events/Subscription.h"
#include "fixedpoint/FP.h"
#include "platform/scene/Handle.h"
#include <functional>
#include <vector>

namespace brigade
{

/// The views' delays in battle time, advanced once a step. A FixTimer's creation is traced, so a view that used one
/// would desync its client.
class BattleDelays : public Singleton<BattleDelays>
{
public:
    /// Starts following the battle's steps.
    void Initialize();
    void Clear() override;

    /// Calls back after so many milliseconds of battle time, unless the owner is gone by then.
    void Add(EngineObject& owner, FP milliseconds, std::function<void()> action);
    /// Drops every delay of an owner.
    void Cancel(const EngineObject& owner);
    /// How many delays are pending.
    std::size_t Count() const { return mDelays.size(); }

private:
    struct Delay
    {
        Handle<EngineObject> owner;
        FP due;
        std::function<void()> action;
    };

    void OnStep();

    std::vector<Delay> mDelays; ///< by due time, then in the order of adding
    FP mNow = 0;
    Subscription mStep;
};

} // namespace brigade
