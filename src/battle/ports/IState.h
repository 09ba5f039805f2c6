#pragma once

#include "fixedpoint/FP.h"

#include <string_view>

namespace brigade
{

/// What a buff does, as the computer chefs and the scripts ask for it.
enum class EffectType : int
{
    None = 0,
    RestrictMove = 1,
    Deceleration = 2,
    Acceleration = 3,
    CookFaster = 4,
    CutFaster = 5,
    Max = 6 ///< the end of the range, no effect
};

/// What a new buff does to a running one of the same state id.
enum class Superposition : int
{
    Replace = 0,
    Add = 1,
    Extend = 2,
    LevelUp = 3
};

/// What the client asks of a buff, which is a script's object; the names are those of its table. A property set times
/// and stacks it; what it does is the script's business. Times are in milliseconds.
class IState
{
public:
    virtual ~IState() = default;

    /// The buff's row.
    virtual int _id() const = 0;

    /// Unique for each instance.
    virtual int _uuid() const = 0;

    /// The key that all instances of the buff share; the text lives as long as the buff.
    virtual std::string_view _state_id() const = 0;

    /// How it stacks.
    virtual Superposition _superposition() const = 0;

    /// Its level, which level_up raises.
    virtual int _buff_level() const = 0;

    /// The lowest plays its animation.
    virtual int _priority() const = 0;

    /// 1 for a buff, -1 for a debuff.
    virtual int _status() const = 0;

    /// Whether its _buff_effect_types hold a type.
    virtual bool HasEffectType(EffectType type) const = 0;

    /// It never runs out.
    virtual bool _forever() const = 0;

    /// What it adds to a running buff that it extends.
    virtual FP _default_full_time() const = 0;

    /// How long it lasts.
    virtual FP _full_time() const = 0;
    virtual void SetFullTime(FP time) = 0;

    /// How long it has run.
    virtual FP _exist_time() const = 0;
    virtual void SetExistTime(FP time) = 0;

    /// Writes its _left_time.
    virtual void SetLeftTime(FP time) = 0;

    /// It was added.
    virtual void enter_state() = 0;

    /// One step.
    virtual void update_state(FP deltaTime) = 0;

    /// Another one of its kind came.
    virtual void level_up(int targetLevel) = 0;

    /// It is over; called once.
    virtual void end_state() = 0;

    /// It has become the chef's foremost buff.
    virtual void anim_action() = 0;
};

} // namespace brigade
