#pragma once

#include <string_view>

namespace brigade
{

/// What the client asks of a missile, which is a script's object.
class IMissile
{
public:
    virtual ~IMissile() = default;

    /// The kind of missile, such as "Bubble".
    virtual std::string_view _missile_id() const = 0;
};

} // namespace brigade
