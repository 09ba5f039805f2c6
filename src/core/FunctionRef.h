#pragma once

#include <cstddef>
#include <memory>
#include <type_traits>
#include <utility>

namespace brigade
{

template <class Signature>
class FunctionRef;

/// A non-owning reference to a lambda, for parameters that are only called before the function returns. Never
/// allocates.
template <class Result, class... Arguments>
class FunctionRef<Result(Arguments...)>
{
public:
    FunctionRef() = default;
    FunctionRef(std::nullptr_t) {}
    template <class Callable>
    requires(!std::is_same_v<Callable, FunctionRef> && std::is_invocable_r_v<Result, const Callable&, Arguments...>)
        FunctionRef(const Callable& callable)
        : mCallable(std::addressof(callable)),
          mInvoke([](const void* target, Arguments... arguments) -> Result
                  { return (*static_cast<const Callable*>(target))(std::forward<Arguments>(arguments)...); })
    {
    }

    /// Whether there is anything to call.
    explicit operator bool() const { return mInvoke != nullptr; }
    Result operator()(Arguments... arguments) const
    {
        return mInvoke(mCallable, std::forward<Arguments>(arguments)...);
    }

private:
    const void* mCallable = nullptr;
    Result (*mInvoke)(const void*, Arguments...) = nullptr;
};

} // namespace brigade
