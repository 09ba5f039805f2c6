#pragma once

#include "core/Port.h"

namespace brigade
{

/// What the views ask of the client around the battle.
class ViewClient : public Port<ViewClient>
{
public:
    /// Leaves the battle for the lobby.
    virtual void ChangeState2GameMain() {}
};

} // namespace brigade
