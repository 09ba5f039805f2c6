#pragma once

namespace brigade
{

/// The moments at which a computer chef may wander off; each has its chance and its time in the behaviour table.
enum class IdleType : int
{
    GameStart = 0,
    PickUpFood = 1,
    PickUpPlate = 2,
    PickUpCooker = 3,
    CutFinish = 4,
    MixInPlate = 5,
    PutToCooker = 6
};

inline constexpr int IdleTypeCount = 7;

/// The same moments as the trees name them, before the idle tree has looked at what was picked up.
enum class IdleMainType : int
{
    GameStart = 0,
    PickUp = 1,
    CutFinish = 2,
    MixInPlate = 3,
    PutToCooker = 4,
    None = 5
};

} // namespace brigade
