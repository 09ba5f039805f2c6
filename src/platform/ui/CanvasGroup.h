#pragma once

#include "platform/scene/Fields.h"

namespace brigade
{

/// Fades a UI element with all that is below it.
class CanvasGroup : public Component
{
public:
    float alpha = 1;

protected:
    void Describe(Fields& fields) override { fields("alpha", alpha); }
};

} // namespace brigade
