#pragma once

#include "battle/entities/AbstractContainer.h"

namespace brigade
{

class Station;

/// The container that walks: a chef or an NPC. It carries at most one object and is never put anywhere.
class Character : public AbstractContainer
{
public:
    using AbstractContainer::AbstractContainer;

    bool CanPut(AbstractMoveable* /*content*/, int /*handler*/) override { return !HasContent(); }
    bool CanPutTo(AbstractContainer* /*container*/) override { return false; }
    bool TryPutTo(AbstractContainer* /*container*/, int /*handler*/, bool /*valid*/) override { return false; }
    void PutTo(AbstractContainer* /*container*/, int /*handler*/) override {}

    /// The station that the character would act on, or null.
    virtual Station* GetHighLightTarget() { return nullptr; }
    virtual bool IsHighLightTarget(Station* /*target*/) { return false; }

protected:
    /// The angle that faces along a unit vector; +Z gives 360.
    static FP DegreeOf(FPVector direction);
    /// Turns by a signed angle and wraps the result; 360 itself stays.
    void TurnBy(FP degrees);
};

} // namespace brigade
