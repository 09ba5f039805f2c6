#pragma once

#include "core/Port.h"

#include <string>

namespace brigade
{

/// Where the tutorial keeps the chart of the battle.
class TutorialCharts : public Port<TutorialCharts>
{
public:
    /// Both are empty for a battle without a tutorial.
    virtual void SetContent(const std::string& /*name*/, const std::string& /*text*/) {}
};

} // namespace brigade
