#pragma once

#include "view/stations/MonoFlowerpot.h"

namespace brigade
{

/// A flowerpot that wilts until it is watered. It reads the table rows of the plain one.
class MonoDeciduousFlowerpot final : public MonoFlowerpot
{
public:
    void OnChangeState(int state) override;

private:
    bool mIsWithered = false;
};

} // namespace brigade
