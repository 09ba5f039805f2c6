/*
 * Formats the four components, W last, through the formatter that FPVector2 uses too.
 */
#include "fixedpoint/FPVector4.h"

#include "fixedpoint/VectorText.h"

namespace brigade
{

std::string FPVector4::ToString() const
{
    return VectorText({X, Y, Z, W});
}

} // namespace brigade
