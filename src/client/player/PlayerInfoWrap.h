#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace brigade
{

/// The local player in the lobby. The client sets only the id; the scripts fill the rest by these names.
struct PlayerInfoWrap
{
    uint64_t Id = 0;
    std::string NickName;
    int Rank = 0;
    int Level = 0;
    int HeroIdInUse = 0;
    bool BPEnableAdvanced = false; ///< has the paid battle pass
    int BPLevel = 0;
    bool Noble = false;
    int Gender = 0;
    std::string ServerRegion;
    std::string ServerProvider;

    /// The hero's look; each call asks the scripts.
    int HeroSkinIdInUse() const;
    bool HeroSkinInUseIsAdvance() const;
    std::vector<int> HeroSkinInUsePendantIds() const;
};

} // namespace brigade
