#pragma once

#include "view/base/MonoContainer.h"

namespace RES
{
class PB_KitchenUtensil;
}

namespace brigade
{

/// The view of a utensil: its row gives an effect for each cooking state, and the sounds of its work. The mixing bowl,
/// the pan, the frying basket and the rice cooker's pot are this class as it stands.
class MonoUtensil : public MonoContainer
{
public:
    explicit MonoUtensil(ContainerType type);

    /// Also false when the type has no row.
    bool ChangeState(KitchenUtensilState state) override;
    bool ChangeWorking(bool working) override;
    /// The acting chef hears it.
    void PutContent(MonoMoveable& content, int handler, bool top) override;

private:
    /// The effect and the sounds of the state Working, which last only while the holder works.
    void ShowWork();

    const RES::PB_KitchenUtensil* const PBUtensil; ///< null when the type has no row
};

} // namespace brigade
