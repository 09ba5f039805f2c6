#pragma once

#include "view/food/MonoUtensil.h"

namespace brigade
{

/// The view of a pot.
class MonoUtensilPot : public MonoUtensil
{
public:
    MonoUtensilPot() : MonoUtensil(ContainerType::Pot) {}

    /// The content snaps into the pot even on a conveyor, with a sound of its own.
    void PutContent(MonoMoveable& content, int handler, bool top) override;
};

} // namespace brigade
