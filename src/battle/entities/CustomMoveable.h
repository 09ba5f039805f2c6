#pragma once

#include "battle/entities/AbstractMoveable.h"

namespace brigade
{

/// A thing that scripts place in the kitchen. It can be carried, put down, binned and swapped, but never mixes.
class CustomMoveable final : public AbstractMoveable
{
public:
    using AbstractMoveable::Reset;
    /// The view builds the object from the resource; with 0 it is not shown.
    void Reset(Team team, int resId);
    void Rebuild() override;
    void Rebuild2() override;
    void Release() override;
    void Clear() override;

    bool TryMix(AbstractMoveable* /*content*/, int /*handler*/, bool /*valid*/, bool /*self*/) override
    {
        return false;
    }
    bool TryExchange(AbstractMoveable* content, int handler, bool valid) override;
    bool CanPutTo(AbstractContainer* container) override;
    bool TryPutTo(AbstractContainer* container, int handler, bool valid) override;
    void PutTo(AbstractContainer* container, int handler) override;

private:
    int mResId = 0;
};

/// Makes custom objects, registers and announces them.
class CustomFactory
{
public:
    static CustomMoveable* Get(int resId, Team team);
    /// Unregisters it.
    static void Put(CustomMoveable* custom);
};

} // namespace brigade
