/*
 * Holds the throw behind Handle's dereferencing operators, outside the template.
 */
#include "platform/scene/Handle.h"

#include <stdexcept>

namespace brigade
{

void RefuseDeadHandle()
{
    throw std::logic_error("an object that is needed here is missing or destroyed");
}

} // namespace brigade
