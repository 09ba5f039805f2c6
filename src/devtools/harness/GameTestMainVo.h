#pragma once

#include <memory>
#include <queue>
#include <span>
#include <vector>

namespace RES
{
class PB_BattleInfo;
} // namespace RES

namespace brigade
{

/// One queued battle of a batch test.
struct GameTestMainVo
{
    std::shared_ptr<const RES::PB_BattleInfo> battleInfo;
    std::vector<int> aiList; ///< robot ids, in seat order

    /// For each stage, as many battles as seat every robot once; the last is topped up from the first robots. A stage
    /// without a row or without seats gets none.
    static std::queue<GameTestMainVo> Plan(std::span<const int> stageIds, std::span<const int> robotIds);
};

} // namespace brigade
