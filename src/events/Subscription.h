#pragma once

#include "events/EventListener.h"

#include <optional>
#include <utility>

namespace brigade
{

class EventBus;

/// A listener's registration on a bus, which ends when this is destroyed or assigned to. Keep it as a member of the
/// object that listens, so that the bus never calls an object that is gone.
class [[nodiscard]] Subscription
{
public:
    Subscription() = default;
    Subscription(Subscription&& other) noexcept : mEntry(std::exchange(other.mEntry, std::nullopt)) {}
    ~Subscription() { Cancel(); }

    Subscription& operator=(Subscription other) noexcept
    {
        std::swap(mEntry, other.mEntry);
        return *this;
    }

    /// Removes the listener now; safe during a dispatch, and when there is none.
    void Cancel();

    /// Whether it holds a registration.
    explicit operator bool() const { return mEntry.has_value(); }

private:
    friend class EventBus;

    struct Entry
    {
        EventBus* bus;
        void (EventBus::*remove)(int, const EventListener&);
        int key;
        EventListener listener;
    };

    explicit Subscription(const Entry& entry) : mEntry(entry) {}

    std::optional<Entry> mEntry;
};

} // namespace brigade
