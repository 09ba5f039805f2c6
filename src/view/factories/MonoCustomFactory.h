#pragma once

#include "battle/types/Team.h"
#include <memory>

namespace brigade
{

class MonoCustomMoveable;

/// Makes the views of objects that scripts create.
struct MonoCustomFactory
{
    /// Null when there is no such model.
    static std::unique_ptr<MonoCustomMoveable> Get(int guid, Team team, int resId);
};

} // namespace brigade
