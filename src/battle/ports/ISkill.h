#pragma once

#include "fixedpoint/FP.h"

#include <optional>
#include <string_view>

namespace brigade
{

/// What the client asks of a skill, which is a script's object; the names are those of its table.
class ISkill
{
public:
    virtual ~ISkill() = default;

    /// Prepares the skill; between rounds it follows reset.
    virtual void init() {}

    /// Forgets the round.
    virtual void reset() {}

    /// Whether the skill may be released; with showTips it tells the player why not.
    virtual bool check_release_condition(bool /*showTips*/) { return false; }

    /// Releases the skill. The answer 1 voids the stick movement that was queued before.
    virtual int click_down_action() { return 0; }

    /// Stops a release that is under way.
    virtual void cancel() {}

    /// Adds energy.
    virtual void charge_energy(FP /*energy*/) {}

    /// A number by its dotted path, such as "_max_level".
    virtual std::optional<FP> _read_prop(std::string_view /*name*/) { return std::nullopt; }

    /// The cooldown that is left.
    virtual FP _left_cd() const { return 0; }

    /// The charges in store.
    virtual FP _curr_charge_point_count() const { return 0; }
};

} // namespace brigade
