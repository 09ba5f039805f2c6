#pragma once

#include "battle/ports/LocalPlayer.h"
#include "framework/ports/PlayerAccount.h"
#include "telemetry/ports/PlayerOrigin.h"

namespace brigade
{

/// While it lives, the libraries above the client see the player of PlayerInfoManager. The application holds one.
class PlayerPorts : private LocalPlayer, private PlayerAccount, private PlayerOrigin
{
private:
    LocalPlayerInfo SelfPlayerInfo() override;
    uint64_t PlayerId() override;
    Facts Origin() override;

    ScopedPlug<LocalPlayer> mPlayer{*this};
    ScopedPlug<PlayerAccount> mAccount{*this};
    ScopedPlug<PlayerOrigin> mOrigin{*this};
};

} // namespace brigade
