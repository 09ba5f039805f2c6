#pragma once

#include "battle/ports/IState.h"
#include "battle/properties/PropertyGroup.h"
#include "battle/types/PlayerStateType.h"
#include "battle/types/Team.h"

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

class AbstractGuidObject;
struct COMPropOpValue;

/// What a chef is immune to; only scripts ask.
enum class PlayerImmunityLabel : int
{
    ImmunityAll = 0,
    ImmunityDeceleration = 1,
    ImmunityRestrictMove = 2
};

/// The property set of one battle object: its properties, the buffs that act on it, and the states that it may not
/// enter. It comes from PropertyDataFactory and goes back there.
class PropertyData
{
public:
    PropertyData() = default;
    virtual ~PropertyData() = default;

    /// Makes the properties of a group for an owner, and registers the set.
    void Init(Team team, PropGroup group, AbstractGuidObject* owner);

    /// Ends the buffs, unregisters the set and drops its properties.
    virtual void Release();

    /// The owner's team at set-up.
    Team GetTeam() const { return mLife.team; }

    /// The kind of owner.
    PropGroup GetPropGroup() const { return mLife.group; }

    /// The owner; null in the pool.
    AbstractGuidObject* BindController() const { return mLife.owner; }
    void SetBindController(AbstractGuidObject* owner) { mLife.owner = owner; }

    // Values. An id that the set lacks reads as zero, and changing it does nothing.

    /// The current value.
    FP GetPropertyValue(CPropType id) const { return mProperties.GetPropertyValue(id); }

    /// The value at set-up.
    FP GetDefaultPropertyValue(CPropType id) const { return mProperties.GetPropertyDefaultValue(id); }

    /// Change an accumulator and raise the property event.
    void SetPropOpValue(CPropType id, PropOPType accumulator, FP value);
    void AddPropOpValue(CPropType id, PropOPType accumulator, FP value);
    void SubPropOpValue(CPropType id, PropOPType accumulator, FP value);
    void AddPropOpValue(const COMPropOpValue& operation);
    void SubPropOpValue(const COMPropOpValue& operation);

    /// The live properties.
    PropertyGroup& GetPropertyGroup() { return mProperties; }

    /// A second group of the same ids, which only scripts use.
    PropertyGroup& DefaultPropertyGroup() { return mDefaultProperties; }

    /// A line "name:value" for each property.
    std::string ToString() const;

    // Buffs. One that has ended is still found until the next purge.

    /// Adds a buff by its superposition rule.
    void AddState(std::shared_ptr<IState> state);

    /// Purges, steps every buff, ends those that have run out, and purges again.
    void UpdateState(FP deltaTime)
    {
        if (!mStates.empty())
            StepStates(deltaTime);
    }

    /// Ends the buff of a uuid.
    void DeleteState(int uuid);

    /// Ends every buff of a state id.
    void DeleteState(std::string_view stateId);

    /// Ends every buff that has an effect.
    void DeleteAllState(EffectType effect);

    /// Ends every buff.
    void RemoveAllState();

    /// Purges the buffs that have ended.
    void DeleteWaitToRemoveState();

    /// Whether there is a buff (1) or a debuff (-1).
    bool HasStateType(int status) const;

    /// The buff of a uuid, or the first of a state id; null when there is none.
    IState* FindStateInst(int uuid) const;
    IState* FindStateInst(std::string_view stateId) const;
    bool HasStateInst(std::string_view stateId) const { return FindStateInst(stateId) != nullptr; }

    /// Every buff of a state id.
    std::vector<IState*> FindAllStateInst(std::string_view stateId) const;

    /// Whether there is a buff of that row, or with that effect.
    bool ExistState(int id) const;
    bool ExistState(EffectType effect) const;

    /// All buffs in their order.
    std::vector<IState*> States() const;

    // Restrictions: a counter for each state of a chef, which keeps it out while above zero.

    /// Counts one up.
    void AddRestrictType(PlayerStateType state);

    /// Counts one down; going below zero is logged.
    void RemoveRestrictType(PlayerStateType state);

    /// Counts down the six that a chef's death adds.
    void RemoveAllRestrictType();

    /// Whether a state is restricted.
    bool CheckRestrictState(PlayerStateType state) const
    {
        return static_cast<size_t>(state) < StateTypeCount && mLife.restrictions[static_cast<size_t>(state)] > 0;
    }
    bool ContainerRestrictLabel(PlayerStateType state) const { return CheckRestrictState(state); }

    /// The counters by PlayerStateType.
    std::span<const int> PlayerStateLables() const { return mLife.restrictions; }

    /// Immunities; a label that was added twice must be removed twice.
    bool ContainImmunityLabel(PlayerImmunityLabel label) const;
    void AddImmunityLabel(PlayerImmunityLabel label) { mImmunityLabels.push_back(label); }
    void RemoveImmunityLabel(PlayerImmunityLabel label);

protected:
    struct Buff
    {
        std::shared_ptr<IState> state;
        bool ended = false;
    };

    /// The work of UpdateState when there are buffs.
    virtual void StepStates(FP deltaTime);

    /// A property that the set's kind is known to have.
    Property& At(CPropType id) { return *mProperties.GetProperty(id); }

    /// Stores all accumulators of a property, given as B, BD, BP, D, P.
    void SetParts(CPropType id, const std::array<FP, 5>& parts);

    /// Gives the base of one property, or of a range of them, a formula.
    void SetBaseFormula(CPropType id, Property::Formula formula) { At(id).SetFormula(PropOPType::B, formula); }
    void SetBaseFormula(CPropType first, CPropType last, Property::Formula formula);

    /// Stores the starting values of a property's definition.
    void TakeInitValues(CPropType id);

    /// Captures the value at set-up of every property.
    void InitDefaultValues();

    std::vector<Buff> mStates;

private:
    friend class PropertyDataFactory;
    friend class PropertyManager;

    static constexpr size_t StateTypeCount = static_cast<size_t>(PlayerStateType::Fishing) + 1;

    struct Life
    {
        Team team = Team::NoTeam;
        PropGroup group = PropGroup::NoGroup;
        AbstractGuidObject* owner = nullptr;
        std::array<int, StateTypeCount> restrictions{};
        size_t slot = 0; ///< its place in the registry
        bool releasing = false;
    };

    void Enter(const std::shared_ptr<IState>& state);
    void End(size_t index);
    template <class Predicate>
    void EndIf(const Predicate& matches);
    template <class Predicate>
    IState* FindIf(const Predicate& matches) const;

    Life mLife;
    PropertyGroup mProperties{*this};
    PropertyGroup mDefaultProperties{*this};
    std::vector<PlayerImmunityLabel> mImmunityLabels;
};

} // namespace brigade
