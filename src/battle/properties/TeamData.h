#pragma once

#include "battle/properties/PropertyData.h"

namespace brigade
{

/// A team's property set, which its stations and orders read.
class TeamData : public PropertyData
{
public:
    /// Takes each ability from the team's best chef, or from the definitions when it has none. Called once the chefs
    /// exist.
    void InitProperty();

private:
    void TakeBest(CPropType id, CPropType ability);
    void TakeBestIncome();
};

} // namespace brigade
