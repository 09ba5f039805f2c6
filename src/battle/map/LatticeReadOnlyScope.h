#pragma once

#include "battle/entities/ScopedFlag.h"

namespace brigade
{

/// While one lives the lattice creates no cell: a look-up of one that does not exist yet gets a shared empty cell.
class LatticeReadOnlyScope
{
public:
    static bool IsActive() { return sIsActive; }

private:
    static inline bool sIsActive = false;

    ScopedFlag mFlag{sIsActive};
};

} // namespace brigade
