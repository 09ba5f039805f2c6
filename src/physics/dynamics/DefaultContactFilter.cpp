/*
 * Decides whether two fixtures may collide; the first rule that applies wins: a shared non-zero
 * group, a veto by the callback, then the layer setting.
 */
#include "physics/dynamics/DefaultContactFilter.h"

#include "physics/common/PhysicsConfig.h"
#include "physics/dynamics/Fixture.h"

namespace brigade::physics
{

DefaultContactFilter& DefaultContactFilter::Shared()
{
    static DefaultContactFilter filter;
    return filter;
}

bool DefaultContactFilter::ShouldCollide(Fixture& a, Fixture& b)
{
    const Filter& filterA = a.GetFilter();
    const Filter& filterB = b.GetFilter();
    // Two fixtures of group -2 are refused and two of group 2 accepted without asking the
    // callback; 0 and 0 fall through.
    if (filterA.GroupIndex == filterB.GroupIndex && filterA.GroupIndex != 0)
        return filterA.GroupIndex > 0;
    if (mFilterCallback && mFilterCallback(a, b))
        return false;
    return PhysicsConfig::Config().CollisionEnabled(static_cast<int32_t>(filterA.CategoryBits),
                                                    static_cast<int32_t>(filterB.CategoryBits));
}

} // namespace brigade::physics
