#pragma once

#include "battle/stages/modes/StarStageMode.h"

namespace brigade
{

/// A mission of the cooking school: only all of its stars win.
class SchoolRaceMode : public StarStageMode
{
public:
    void Initialize(const DataFormula* data) override;
    bool SetDone() override;
    void Clear() override;
};

} // namespace brigade
