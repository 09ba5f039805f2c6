#pragma once

#include "view/stations/MonoStation.h"

#include <array>
#include <memory>
#include <span>

namespace brigade
{

class Sprite;
class SpriteRenderer;

/// A machine whose three reels show the foods of the next order.
class MonoSlotMachine final : public MonoStation
{
public:
    MonoSlotMachine() : MonoStation(ContainerType::FoodSlotMachine) {}

    void MonoRebind(SceneObject& object) override;
    /// Shows what was drawn last.
    void MonoReset(KitchenUtensilState state) override;
    void Update() override;

    /// Spins towards these icons; a reel without one keeps its picture. A spin that is running keeps its time.
    void BeginSlotMachine(std::span<const int> spriteNames);

private:
    static constexpr std::string_view ANIMATION_NAME1 = "SlotMachineOpen";
    static constexpr std::string_view ANIMATION_NAME2 = "KW_SlotMachine_L";
    static constexpr float CHANGE_TIME = 2; ///< seconds of a spin

    struct Reel
    {
        std::string_view name;
        Handle<SpriteRenderer> renderer = nullptr;
        std::shared_ptr<Sprite> sprite = nullptr; ///< shown when it stops
    };

    void Spin(std::span<const int> spriteNames);
    void StopReels();

    Handle<Animator> mLampAnimator;
    std::array<Reel, 3> mReels{{{"PM_SlotMachine_A"}, {"PM_SlotMachine_B"}, {"PM_SlotMachine_C"}}};
    bool mIsSpinning = false;
    float mSpinTime = 0;
};

} // namespace brigade
