#pragma once

#include "battle/entities/player/Player.h"

namespace brigade
{

class EntityUtil
{
public:
    /// The chef who is this container or holds it, however deeply; null when there is none.
    static Player* GetOwnPlayer(AbstractContainer* container)
    {
        while (container && !container->Is<Player>())
            container = container->Parent();
        return static_cast<Player*>(container);
    }
};

} // namespace brigade
