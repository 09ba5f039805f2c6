#pragma once

#include "frontend/ui/BaseItem.h"

namespace brigade
{

/// The spinner that shows while the client waits for a server. Its model does all the moving.
class ItemBrokenLineLoading : public BaseItem
{
public:
    static constexpr int ResourceId = 10001010;

protected:
    void StartEx() override {}
    void OnDestroyEx() override {}
};

} // namespace brigade
