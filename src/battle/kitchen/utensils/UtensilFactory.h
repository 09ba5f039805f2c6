#pragma once

#include "battle/types/ContainerType.h"
#include "battle/types/Team.h"

namespace brigade
{

class Utensil;

/// The one way in which utensils enter and leave the battle.
class UtensilFactory
{
public:
    /// A new utensil, registered and announced; a plate is always neutral. Null, and a log line, for any other type.
    static Utensil* Get(ContainerType type, Team team);

    /// Unregisters a utensil; only its Release calls this.
    static void Put(Utensil* utensil);
};

} // namespace brigade
