/*
 * Unregisters a listener through its stored removal method, emptying the entry first so that
 * repeating is harmless.
 */
#include "events/Subscription.h"

#include "events/EventBus.h"

namespace brigade
{

void Subscription::Cancel()
{
    if (const auto entry = std::exchange(mEntry, std::nullopt))
        (entry->bus->*entry->remove)(entry->key, entry->listener);
}

} // namespace brigade
