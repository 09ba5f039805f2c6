#pragma once

#include "core/Port.h"

#include <cstdint>

namespace brigade
{

/// Who is logged in.
class PlayerAccount : public Port<PlayerAccount>
{
public:
    /// The player's id; 0 for nobody.
    virtual uint64_t PlayerId() { return 0; }
};

} // namespace brigade
