#pragma once

#include "frontend/ui/BaseItem.h"

namespace brigade
{

/// Shows while the battle's connection is being restored. The scripts open and close it.
class ItemBattleSessionReconnect : public BaseItem
{
public:
    static constexpr int ResourceId = 10001036;

protected:
    void StartEx() override {}
    void OnDestroyEx() override {}
};

} // namespace brigade
