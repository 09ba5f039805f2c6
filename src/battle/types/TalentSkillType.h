#pragma once

namespace brigade
{

/// The chefs' skills; the number is the key of the skill's row.
enum class TalentSkillType : int
{
    Sprint = 1,
    Bubble = 2,
    WaterGun = 3,
    Rope = 4,
    Potatochips = 5,
    FreeWind = 6,
    EquipmentUpgrades = 7,
    Sandstorm = 8,
    StealingPoints = 9,
    Bat = 10,
    Dancing = 11,
    Ink = 12,
    Jellyfish = 13,
    Cowboy = 14,
    Pirates = 15,
    Catpaw = 16,
    Refused = 17,
    Knife = 18,
    Isshin = 19,
    Overload = 21,
    Icechain = 22,
    Thor = 23,
    Wolf = 24,
    Princess = 25,
    Throw = 26,
    Baton = 27,
    GoldenPlate = 28,
    SoundBox = 29,
    Broccoli = 30,
    Isshin_2 = 31,
    GenerateFood = 32
};

} // namespace brigade
