/*
 * Does the slower check behind Accepts, run when signature addresses differ: counts must match,
 * then each type by address or, for objects, by run-time class.
 */
#include "events/EventListener.h"

namespace brigade
{

bool EventListener::AcceptsObjects(const EventSignature& own, const EventSignature& signature, EventArguments arguments)
{
    if (own.count != signature.count)
        return false;

    for (size_t i = 0; i < own.count; ++i)
    {
        if (own.types[i] == signature.types[i])
            continue;
        // Only object types have accepts, and it lets a null pointer through.
        const bool bothObjects = own.types[i]->accepts && signature.types[i]->accepts;
        if (!bothObjects || !own.types[i]->accepts(*static_cast<EventObject* const*>(arguments[i])))
            return false;
    }
    return true;
}

} // namespace brigade
