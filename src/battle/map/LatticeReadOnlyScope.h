#pragma once

#include "battle/entities/ScopedFlag.h"

namespace brigade
{

/// While one lives the lattice creates no cell: a look-up of one that does not exist yet gets an empty cell that the
/// battle never sees.
class LatticeReadOnlyScope
{
public:
    static bool IsActive() { return sIsActive; }

private:
    static inline bool sIsActive = false;

    ScopedFlag mFlag{sIsActive};
};

} // namespace brigade
