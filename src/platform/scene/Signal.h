#pragma once

#include "core/ClassName.h"
#include "core/Console.h"
#include "platform/scene/Component.h"
#include "platform/scene/Handle.h"

#include <concepts>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace brigade
{

/// A list of callbacks. A listener may add and remove listeners: those added wait for the next call, those removed are
/// not called any more.
template <class... Arguments>
class Signal
{
public:
    using Callback = std::function<void(Arguments...)>;

    /// Returns the number that removes the listener. With an owner, it also ends when that is destroyed.
    int AddListener(Callback callback, Component* owner = nullptr)
    {
        std::erase_if(mListeners, [](const auto& listener) { return !listener->IsListening(); });
        mListeners.push_back(std::make_shared<Listener>(Listener{++mLastId, std::move(callback), owner, !!owner}));
        return mLastId;
    }

    void RemoveListener(int id)
    {
        Remove([id](const Listener& listener) { return listener.id == id; });
    }

    /// Removes a function object by its equal.
    template <std::equality_comparable Function>
    requires std::invocable<const Function&, Arguments...>
    void RemoveListener(const Function& callback)
    {
        Remove(
            [&](const Listener& listener)
            {
                const auto* const function = listener.callback.template target<Function>();
                return function && *function == callback;
            });
    }

    void RemoveAllListeners()
    {
        Remove([](const Listener&) { return true; });
    }

    /// Calls the listeners, oldest first. An exception ends only the one that throws it, and is logged.
    void Invoke(Arguments... arguments) const
    {
        for (const auto& listener : std::vector(mListeners))
            if (listener->IsListening())
                try
                {
                    listener->callback(arguments...);
                }
                catch (const std::exception& error)
                {
                    Console::Write(LogLevel::Error, FailureLine("A listener", error));
                }
    }

private:
    struct Listener
    {
        int id;
        Callback callback;
        Handle<Component> owner;
        bool hasOwner;
        bool isRemoved = false;

        bool IsListening() const { return callback && !isRemoved && (!hasOwner || owner); }
    };

    template <class Choice>
    void Remove(const Choice& isChosen)
    {
        std::erase_if(mListeners, [&](const auto& listener) { return listener->isRemoved = isChosen(*listener); });
    }

    std::vector<std::shared_ptr<Listener>> mListeners;
    int mLastId = 0;
};

} // namespace brigade
