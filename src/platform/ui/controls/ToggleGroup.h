#pragma once

#include "platform/scene/Fields.h"

namespace brigade
{

/// Of the toggles below its element, at most one is on.
class ToggleGroup : public Component
{
public:
    bool allowSwitchOff = false; ///< whether a click on the one that is on switches it off

protected:
    void Describe(Fields& fields) override { fields("allowSwitchOff", allowSwitchOff); }
};

} // namespace brigade
