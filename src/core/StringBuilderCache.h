#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <utility>

namespace brigade
{

/// A thread-local cache of one string buffer, so that frequent formatting does not allocate.
class StringBuilderCache
{
public:
    /// Hands out an empty builder with room for at least `capacity` characters; it is the caller's until Release.
    static std::string Acquire(std::size_t capacity)
    {
        std::string builder;
        if (sCache && sCache->capacity() >= capacity)
        {
            builder = std::move(*sCache);
            sCache.reset();
            builder.clear();
        }
        builder.reserve(capacity);
        return builder;
    }

    /// Takes a builder back. A big one is dropped, so that the cache never pins its buffer.
    static void Release(std::string&& builder)
    {
        if (builder.capacity() <= MaxCapacity)
            sCache = std::move(builder);
    }

    /// The builder's text; the builder itself is released.
    static std::string GetStringAndRelease(std::string&& builder)
    {
        std::string text(builder);
        Release(std::move(builder));
        return text;
    }

private:
    static constexpr std::size_t MaxCapacity = 512;

    static inline thread_local std::optional<std::string> sCache;
};

} // namespace brigade
