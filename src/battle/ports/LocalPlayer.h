#pragma once

#include "core/Port.h"

#include <cstdint>
#include <string>
#include <vector>

namespace brigade
{

/// What the lobby knows of the local player.
struct LocalPlayerInfo
{
    uint64_t id = 0;
    std::string nickName;
    int rank = 0;
    int level = 0;
    int heroIdInUse = 0;
    int heroSkinIdInUse = 0;
    bool heroSkinInUseIsAdvance = false;
    std::vector<int> heroSkinInUsePendantIds;
    bool battlePassAdvanced = false;
    int battlePassLevel = 0;
    bool noble = false;
};

/// The local player outside the battle. Nothing that feeds the state hash of a shared battle may depend on it.
class LocalPlayer : public Port<LocalPlayer>
{
public:
    /// The player as of now.
    virtual LocalPlayerInfo SelfPlayerInfo() { return {}; }
};

} // namespace brigade
