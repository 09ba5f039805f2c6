/*
 * Computes a property's value from five stored accumulators and the formulas attached to them.
 * Each read evaluates the formulas afresh, adds the stored parts and applies the bounds of the
 * definition. Single writes go through SetOpValue, which stores first and then raises an event for
 * the owner, so a listener that reads the property sees the new value.
 */
#include "battle/properties/Property.h"

#include "battle/entities/AbstractGuidObject.h"
#include "battle/properties/PropertyData.h"
#include "battle/tables/DataProp.h"
#include "events/EventBus.h"

namespace brigade
{

namespace
{

/// The field of each accumulator, by PropOPType.
constexpr std::array AccumulatorFields{&BasePropertyValue::Base, &BasePropertyValue::BasePer,
                                       &BasePropertyValue::BaseDelta, &BasePropertyValue::Per,
                                       &BasePropertyValue::Delta};

} // namespace

BasePropertyValue operator+(const BasePropertyValue& a, const BasePropertyValue& b)
{
    return {a.Base + b.Base, a.BasePer + b.BasePer, a.BaseDelta + b.BaseDelta, a.Per + b.Per, a.Delta + b.Delta};
}

BasePropertyValue operator-(const BasePropertyValue& a, const BasePropertyValue& b)
{
    return {a.Base - b.Base, a.BasePer - b.BasePer, a.BaseDelta - b.BaseDelta, a.Per - b.Per, a.Delta - b.Delta};
}

// Only pointers to the definition and the group are kept, so both must outlive the property. It
// starts without formulas.
Property::Property(CPropType type, const DataProp& definition, PropertyGroup& group)
    : mType(type), mDefinition(&definition), mGroup(&group)
{
}

// With B 10, BD 2, BP 0.5, D 1 and P 0.1 this is (12 * 1.5 + 1) * 1.1 = 20.9 before the bounds. A
// formula must not read the current value of its own property, or this would call itself without
// end.
FP Property::CurValue() const
{
    const FP b = Term(PropOPType::B, mStored.Base);
    const FP bd = Term(PropOPType::BD, mStored.BaseDelta);
    const FP bp = Term(PropOPType::BP, mStored.BasePer);
    const FP d = Term(PropOPType::D, mStored.Delta);
    const FP p = Term(PropOPType::P, mStored.Per);
    const FP value = ((b + bd) * (1 + bp) + d) * (1 + p);

    // Not std::clamp: a definition's minimum may exceed its maximum.
    if (value < mDefinition->minValue)
        return mDefinition->minValue;
    // The minimum is tested first: with a minimum of 5 and a maximum of 3, a value of 4 gives 5
    // and a value of 6 gives 3.
    return value > mDefinition->maxValue ? mDefinition->maxValue : value;
}

FP Property::GetOPValue(PropOPType accumulator) const
{
    const auto index = static_cast<size_t>(accumulator);
    return index < AccumulatorFields.size() ? mStored.*AccumulatorFields[index] : FP::Zero;
}

void Property::SetOpValue(PropOPType accumulator, FP value)
{
    if (const auto index = static_cast<size_t>(accumulator); index < AccumulatorFields.size())
        mStored.*AccumulatorFields[index] = value;
    // Without an owner the change is stored silently.
    if (const AbstractGuidObject* owner = mGroup->GetPropertyData().BindController())
        EventManager.DispatchPropEvent(owner->GetGuid(), static_cast<int>(mType));
}

FP Property::Sibling(CPropType id) const
{
    return mGroup->GetPropertyValue(id);
}

FP Property::Parameter(size_t index) const
{
    return index < mDefinition->params.size() ? mDefinition->params[index] : FP::Zero;
}

FP Property::Term(PropOPType accumulator, FP stored) const
{
    const Formula formula = mFormulas[static_cast<size_t>(accumulator)];
    // The formula's result does not replace the stored part: a formula giving 3 and a stored 2
    // make 5.
    return formula ? formula(*this) + stored : stored;
}

} // namespace brigade
