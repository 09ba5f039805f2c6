#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace brigade
{

/// A Java object or class of the application's Android half, called by method name. This base is the fallback without
/// Android: it answers what the device itself can, and everything else with nothing.
class AndroidObject
{
public:
    using Pointer = std::shared_ptr<AndroidObject>;
    using Bytes = std::vector<uint8_t>;

    /// An argument or a result; std::monostate is Java's null.
    using Value = std::variant<std::monostate, bool, int, int64_t, std::string, Bytes, Pointer>;

    virtual ~AndroidObject() = default;

    /// Calls a method; nothing when there is none of that name.
    virtual Value Invoke(std::string_view method, const std::vector<Value>& arguments);

    /// Reads a static field; nothing when there is none of that name.
    virtual Value Field(std::string_view name);

    /// Calls a method whose result is a T; a default T for an answer of another type.
    template <typename T = std::monostate, typename... Arguments>
    T Call(std::string_view method, Arguments&&... arguments)
    {
        const Value answer = Invoke(method, {Value(std::forward<Arguments>(arguments))...});
        const T* result = std::get_if<T>(&answer);
        return result ? *result : T();
    }
};

} // namespace brigade
