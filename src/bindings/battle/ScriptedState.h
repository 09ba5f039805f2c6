/*
 * Lets the battle run a buff whose data and behaviour live in a script's table. Getters read their
 * field anew on each call, so changes made by the script show at once, and setters write back to
 * the same table. The id is the exception, being copied when the object is built.
 */
#pragma once

#include "battle/ports/IState.h"
#include "bindings/battle/ScriptedObject.h"

#include <string>

namespace brigade
{

/// A buff that is a script's table.
class ScriptedState final : public IState, public ScriptedObject
{
public:
    explicit ScriptedState(ScriptTable table);

    int _id() const override { return Read<int>("_id"); }
    int _uuid() const override { return Read<int>("_uuid"); }
    // Returns a view of the stored copy; a string read on the spot would be gone before the caller
    // could use it.
    std::string_view _state_id() const override { return mStateId; }
    Superposition _superposition() const override { return Read<Superposition>("_superposition"); }
    int _buff_level() const override { return Read<int>("_buff_level"); }
    int _priority() const override { return Read<int>("_priority"); }
    int _status() const override { return Read<int>("_status"); }
    bool HasEffectType(EffectType type) const override;
    bool _forever() const override { return Read<bool>("_forever"); }
    FP _default_full_time() const override { return Read<FP>("_default_full_time"); }
    FP _full_time() const override { return Read<FP>("_full_time"); }
    void SetFullTime(FP time) override { Write("_full_time", time); }
    FP _exist_time() const override { return Read<FP>("_exist_time"); }
    void SetExistTime(FP time) override { Write("_exist_time", time); }
    void SetLeftTime(FP time) override { Write("_left_time", time); }

    // This and the next four go through Call, so what the script does in them counts as simulation
    // where allowed.
    void enter_state() override { Call("enter_state"); }
    void update_state(FP deltaTime) override { Call("update_state", deltaTime); }
    void level_up(int targetLevel) override { Call("level_up", targetLevel); }
    void end_state() override { Call("end_state"); }
    void anim_action() override { Call("anim_action"); }

private:
    // Constant, so views handed out stay valid for the life of the state.
    const std::string mStateId;
};

} // namespace brigade
