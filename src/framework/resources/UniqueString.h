#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

namespace brigade
{

/// String interning.
class UniqueString
{
public:
    using Pointer = std::shared_ptr<const std::string>;

    /// The shared copy of the text, made now if there is none. Only removable copies are forgotten by Clear.
    static Pointer Intern(std::string_view text, bool removable)
    {
        if (Pointer copy = IsInterned(text))
            return copy;
        const auto copy = std::make_shared<const std::string>(text);
        // The key is a view of the copy.
        return (removable ? sRemovable : sPermanent).emplace(*copy, copy).first->second;
    }

    /// The shared copy of the text; null when there is none.
    static Pointer IsInterned(std::string_view text)
    {
        for (const Copies* copies : {&sPermanent, &sRemovable})
            if (const auto found = copies->find(text); found != copies->end())
                return found->second;
        return nullptr;
    }

    /// Forgets the removable copies; whoever holds one keeps it.
    static void Clear() { sRemovable.clear(); }

private:
    using Copies = std::unordered_map<std::string_view, Pointer>;

    static inline Copies sPermanent;
    static inline Copies sRemovable;
};

} // namespace brigade
