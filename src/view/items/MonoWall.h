#pragma once

#include "view/items/MonoItem.h"

namespace brigade
{

/// A wall or an energy barrier: a map item that stops the predicted chef, unless it lets his team through. A fishpond
/// is a plain MonoItem.
class MonoWall final : public MonoItem
{
public:
    void PredictionReset() override;
};

} // namespace brigade
