#pragma once

#include "battle/types/CPropType.h"
#include "battle/types/PropOPType.h"
#include "fixedpoint/FP.h"

#include <array>

namespace brigade
{

class PropertyGroup;
struct DataProp;

/// The five accumulators of a property.
struct BasePropertyValue
{
    FP Base, BasePer, BaseDelta, Per, Delta;

    friend BasePropertyValue operator+(const BasePropertyValue& a, const BasePropertyValue& b);
    friend BasePropertyValue operator-(const BasePropertyValue& a, const BasePropertyValue& b);
};

/// One number of the game's balance: ((B + BD) * (1 + BP) + D) * (1 + P), within the bounds of its definition.
class Property
{
public:
    /// A term that is added to an accumulator at every read.
    using Formula = FP (*)(const Property& property);

    Property(CPropType type, const DataProp& definition, PropertyGroup& group);

    /// The value as of now; nothing is cached.
    FP CurValue() const;

    /// The value at set-up.
    FP DefaultValue() const { return mDefaultValue; }
    void SetDefaultValue(FP value) { mDefaultValue = value; }
    void InitDefaultValue() { mDefaultValue = CurValue(); }

    /// A stored accumulator, without its formula; zero for an unknown one.
    FP GetOPValue(PropOPType accumulator) const;

    /// Change an accumulator and announce the change, also when the value stays the same.
    void SetOpValue(PropOPType accumulator, FP value);
    void AddPropOpValue(PropOPType accumulator, FP value) { SetOpValue(accumulator, GetOPValue(accumulator) + value); }
    void SubPropOpValue(PropOPType accumulator, FP value) { SetOpValue(accumulator, GetOPValue(accumulator) - value); }

    /// Change all accumulators, unannounced.
    void AddPropertyValue(const BasePropertyValue& value) { mStored = mStored + value; }
    void RemovePropertyValue(const BasePropertyValue& value) { mStored = mStored - value; }

    /// Gives an accumulator a formula.
    void SetFormula(PropOPType accumulator, Formula formula)
    {
        mFormulas.at(static_cast<size_t>(accumulator)) = formula;
    }

    /// The stored accumulators.
    const BasePropertyValue& Stored() const { return mStored; }

    /// Which property this is, its definition, and the group that holds it.
    CPropType PropType() const { return mType; }
    const DataProp& GetDataProp() const { return *mDefinition; }
    PropertyGroup& GetPropertyGroup() const { return *mGroup; }

    /// For formulas: the parameters of the definition.
    FP A() const { return Parameter(0); }
    FP B() const { return Parameter(1); }
    FP C() const { return Parameter(2); }
    FP D() const { return Parameter(3); }

    /// For formulas: the current value of another property of the same owner.
    FP Sibling(CPropType id) const;

private:
    FP Parameter(size_t index) const;
    FP Term(PropOPType accumulator, FP stored) const;

    CPropType mType;
    const DataProp* mDefinition;
    PropertyGroup* mGroup;
    BasePropertyValue mStored;
    std::array<Formula, 5> mFormulas{}; ///< by PropOPType
    FP mDefaultValue;
};

} // namespace brigade
