#pragma once

#include "core/Port.h"

namespace brigade
{

/// Which game state the client is in, as far as the reports care.
class ClientPhase : public Port<ClientPhase>
{
public:
    enum class Phase
    {
        Other,
        Lobby,
        Loading,
        Battle
    };

    virtual Phase Current() { return Phase::Other; }
};

} // namespace brigade
