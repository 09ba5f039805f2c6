/*
 * Hands the collider's centre and trigger flag to Fields by name.
 */
#include "platform/collision/Collider.h"

#include "platform/scene/Fields.h"

namespace brigade
{

void Collider::Describe(Fields& fields)
{
    fields("center", center);
    fields("isTrigger", isTrigger);
}

} // namespace brigade
