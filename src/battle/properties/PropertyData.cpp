/*
 * Manages one object's properties together with the buffs, restrictions and immunities that act on
 * it. Value changes are passed to the property, which announces them. A buff enters through
 * AddState, is stepped while time runs, and leaves in two steps: End marks it and calls its
 * end_state, and a later purge takes it out of the list. That split lets buffs end one another
 * while a loop is running. Init must come before use, and Release brings the set back to its empty
 * state.
 */
#include "battle/properties/PropertyData.h"

#include "battle/properties/PropUtils.h"
#include "battle/properties/PropertyManager.h"
#include "battle/tables/DataProp.h"
#include "core/Debugger.h"

#include <algorithm>
#include <utility>

namespace brigade
{

void PropertyData::Init(Team team, PropGroup group, AbstractGuidObject* owner)
{
    // The whole of mLife is replaced, which clears the restriction counters and the registry slot;
    // registering therefore comes after it, once the properties exist.
    mLife = {.team = team, .group = group, .owner = owner};
    mProperties.Fill(group);
    mDefaultProperties.Fill(group);
    PropertyManager::Instance()->AddPropertyData(this);
}

void PropertyData::Release()
{
    // Buffs end while the properties and the owner are still there, since end_state may use them.
    // The clear afterwards also drops buffs that were added during the ending, without calling
    // their end_state.
    DeleteWaitToRemoveState();
    RemoveAllState();
    mStates.clear();
    mImmunityLabels.clear();

    // The set leaves the registry before mLife is reset, because mLife holds its slot there.
    PropertyManager::Instance()->RemovePropertyData(this);
    mLife = {};
    mDefaultProperties.Release();
    mProperties.Release();
}

void PropertyData::SetPropOpValue(CPropType id, PropOPType accumulator, FP value)
{
    if (Property* const property = mProperties.GetProperty(id))
        property->SetOpValue(accumulator, value);
}

void PropertyData::AddPropOpValue(CPropType id, PropOPType accumulator, FP value)
{
    if (Property* const property = mProperties.GetProperty(id))
        property->AddPropOpValue(accumulator, value);
}

void PropertyData::SubPropOpValue(CPropType id, PropOPType accumulator, FP value)
{
    if (Property* const property = mProperties.GetProperty(id))
        property->SubPropOpValue(accumulator, value);
}

void PropertyData::AddPropOpValue(const COMPropOpValue& operation)
{
    AddPropOpValue(operation.PropType, operation.PropOpType, operation.Value);
}

void PropertyData::SubPropOpValue(const COMPropOpValue& operation)
{
    SubPropOpValue(operation.PropType, operation.PropOpType, operation.Value);
}

std::string PropertyData::ToString() const
{
    std::string text;
    for (const Property& property : mProperties.Properties())
        text += fmt::format("{}:{}\r\n", PropUtils::NameOf(property.PropType()), property.CurValue().ToString());
    return text;
}

void PropertyData::SetParts(CPropType id, const std::array<FP, 5>& parts)
{
    // This is the order in which CurValue combines the parts, not that of the enum, which has BP
    // before BD and P before D. Each of the five stores raises its own event when there is an
    // owner.
    static constexpr std::array Accumulators{PropOPType::B, PropOPType::BD, PropOPType::BP, PropOPType::D,
                                             PropOPType::P};
    for (size_t i = 0; i < parts.size(); ++i)
        SetPropOpValue(id, Accumulators[i], parts[i]);
}

void PropertyData::TakeInitValues(CPropType id)
{
    // At does not check for null, so the id must belong to the group this set was filled with.
    const DataProp& definition = At(id).GetDataProp();
    SetParts(id, {definition.initB, definition.initBD, definition.initBP, definition.initD, definition.initP});
}

void PropertyData::SetBaseFormula(CPropType first, CPropType last, Property::Formula formula)
{
    for (Property& property : mProperties.Properties())
    {
        // Both ends are inclusive, and ids in the range that this set lacks are simply not met.
        if (first <= property.PropType() && property.PropType() <= last)
            property.SetFormula(PropOPType::B, formula);
    }
}

// Call this after the starting values and formulas are in place, as it captures whatever CurValue
// gives at that moment.
void PropertyData::InitDefaultValues()
{
    for (Property& property : mProperties.Properties())
        property.InitDefaultValue();
}

// Every call into a buff may add, end or purge others, or release the whole set: so the loops go by index, and a buff
// is held while it is called.

template <class Predicate>
void PropertyData::EndIf(const Predicate& matches)
{
    // What a buff adds as it ends is left running, or one that renews itself would never let the loop end.
    const size_t count = mStates.size();
    // The bound is worked out again each round: the old count leaves out buffs appended meanwhile,
    // and the current size stops the loop when a purge or release has shortened the list.
    for (size_t i = 0; i < std::min(count, mStates.size()); ++i)
    {
        if (matches(*mStates[i].state))
            End(i);
    }
}

template <class Predicate>
IState* PropertyData::FindIf(const Predicate& matches) const
{
    const auto found = std::ranges::find_if(mStates, [&](const Buff& buff) { return matches(*buff.state); });
    // The pointer does not own the buff and holds only as long as the buff stays alive.
    return found == mStates.end() ? nullptr : found->state.get();
}

void PropertyData::AddState(std::shared_ptr<IState> state)
{
    if (!state)
        return;

    const std::string_view stateId = state->_state_id();
    const auto first = std::ranges::find(mStates, stateId, [](const Buff& buff) { return buff.state->_state_id(); });
    const std::shared_ptr<IState> running = first == mStates.end() ? nullptr : first->state;
    switch (state->_superposition())
    {
    case Superposition::Replace:
        // Going backwards keeps buffs appended by an end_state out of the loop, and the size is
        // checked again because the list may have shrunk. The old buffs end before the new one
        // enters, so their clean-up cannot undo its changes.
        for (size_t i = mStates.size(); i-- > 0;)
        {
            if (i < mStates.size() && mStates[i].state->_state_id() == stateId)
                End(i);
        }
        Enter(state);
        break;
    case Superposition::Add:
        Enter(state);
        break;
    case Superposition::Extend:
        // The running buff gains the newcomer's default time and the newcomer is dropped without
        // entering: a full time of 10 and a default of 5 make 15. The time already spent is kept.
        if (running)
            running->SetFullTime(running->_full_time() + state->_default_full_time());
        else
            Enter(state);
        break;
    case Superposition::LevelUp:
        // The newcomer only triggers the step, whatever its own level: a running buff of level 2
        // is called with 3.
        if (running)
            running->level_up(running->_buff_level() + 1);
        else
            Enter(state);
        break;
    }
}

void PropertyData::Enter(const std::shared_ptr<IState>& state)
{
    // A uuid must be unique in the list, and a buff that has ended but is not yet purged still
    // occupies its own.
    if (FindStateInst(state->_uuid()))
    {
        Debugger::LogError("The uuid {0} of buff {1} is taken", state->_uuid(), state->_state_id());
        return;
    }
    // The buff is listed before it is called, so lookups made from enter_state already find it.
    mStates.push_back({state});
    state->enter_state();
}

void PropertyData::End(size_t index)
{
    // The flag is set before end_state runs, so a buff that ends itself again from there, or is
    // matched twice, is not called a second time.
    if (std::exchange(mStates[index].ended, true))
        return;
    // This copy keeps the buff alive if end_state purges the list or releases the set.
    const std::shared_ptr<IState> state = mStates[index].state;
    state->end_state();
}

void PropertyData::StepStates(FP deltaTime)
{
    // Buffs that ended since the last step are removed first and get no further update.
    DeleteWaitToRemoveState();
    // The size is read each round, so a buff appended during the loop is stepped in this same
    // pass.
    for (size_t i = 0; i < mStates.size(); ++i)
    {
        const std::shared_ptr<IState> state = mStates[i].state;
        // The buff is updated before its time is counted, so its first update still sees the time
        // it entered with.
        state->update_state(deltaTime);
        if (state->_forever())
            continue;

        state->SetExistTime(state->_exist_time() + deltaTime);
        // A buff ends only below zero: with a full time of 1 and steps of 0.5, the second step
        // leaves 0 and it runs on, and the third leaves -0.5 and ends it.
        const FP left = state->_full_time() - state->_exist_time();
        state->SetLeftTime(left);
        // With it end all others of its kind, however young.
        if (left < 0)
            DeleteState(state->_state_id());
    }
    DeleteWaitToRemoveState();
}

// The number is the uuid of a single buff, unlike in ExistState, where it is the row id.
void PropertyData::DeleteState(int uuid)
{
    EndIf([&](const IState& state) { return state._uuid() == uuid; });
}

void PropertyData::DeleteState(std::string_view stateId)
{
    EndIf([&](const IState& state) { return state._state_id() == stateId; });
}

void PropertyData::DeleteAllState(EffectType effect)
{
    EndIf([&](const IState& state) { return state.HasEffectType(effect); });
}

void PropertyData::RemoveAllState()
{
    EndIf([](const IState&) { return true; });
}

// This may destroy buffs, so pointers obtained from the Find methods or States must not be used
// across it.
void PropertyData::DeleteWaitToRemoveState()
{
    std::erase_if(mStates, [](const Buff& buff) { return buff.ended; });
}

bool PropertyData::HasStateType(int status) const
{
    return FindIf([&](const IState& state) { return state._status() == status; }) != nullptr;
}

IState* PropertyData::FindStateInst(int uuid) const
{
    return FindIf([&](const IState& state) { return state._uuid() == uuid; });
}

IState* PropertyData::FindStateInst(std::string_view stateId) const
{
    return FindIf([&](const IState& state) { return state._state_id() == stateId; });
}

std::vector<IState*> PropertyData::FindAllStateInst(std::string_view stateId) const
{
    std::vector<IState*> states = States();
    std::erase_if(states, [&](const IState* state) { return state->_state_id() != stateId; });
    return states;
}

bool PropertyData::ExistState(int id) const
{
    return FindIf([&](const IState& state) { return state._id() == id; }) != nullptr;
}

bool PropertyData::ExistState(EffectType effect) const
{
    return FindIf([&](const IState& state) { return state.HasEffectType(effect); }) != nullptr;
}

// The list is a snapshot of plain pointers; it includes ended buffs that await the purge and does
// not follow later changes.
std::vector<IState*> PropertyData::States() const
{
    std::vector<IState*> states;
    for (const Buff& buff : mStates)
        states.push_back(buff.state.get());
    return states;
}

void PropertyData::AddRestrictType(PlayerStateType state)
{
    if (const auto index = static_cast<size_t>(state); index < StateTypeCount)
        ++mLife.restrictions[index];
}

void PropertyData::RemoveRestrictType(PlayerStateType state)
{
    // The names are looked up by enum value and must stay in that order.
    static constexpr std::array<std::string_view, StateTypeCount> Names{"Invalid", "Birth", "Over", "Act",   "Wash",
                                                                        "Cut",     "Death", "Idle", "Serve", "Push",
                                                                        "Skill",   "Run",   "Dash", "Morph", "Fishing"};
    const auto index = static_cast<size_t>(state);
    // The count is lowered before the check and stays negative: from 0 it goes to -1, and the next
    // AddRestrictType only brings it back to 0, which does not restrict.
    if (index < StateTypeCount && --mLife.restrictions[index] < 0)
        Debugger::LogError("{0}: remove 超过限制", Names[index]);
}

// Each of the six loses a single count, so a state restricted twice goes from 2 to 1 and remains
// restricted.
void PropertyData::RemoveAllRestrictType()
{
    for (const PlayerStateType state : {PlayerStateType::Run, PlayerStateType::Serve, PlayerStateType::Cut,
                                        PlayerStateType::Wash, PlayerStateType::Skill, PlayerStateType::Push})
        RemoveRestrictType(state);
}

bool PropertyData::ContainImmunityLabel(PlayerImmunityLabel label) const
{
    // Only the exact label matches; ImmunityAll does not stand in for the others here.
    return std::ranges::find(mImmunityLabels, label) != mImmunityLabels.end();
}

void PropertyData::RemoveImmunityLabel(PlayerImmunityLabel label)
{
    if (const auto found = std::ranges::find(mImmunityLabels, label); found != mImmunityLabels.end())
        mImmunityLabels.erase(found);
}

} // namespace brigade
