#pragma once

#include "platform/animation/Animator.h"

#include <string_view>

namespace brigade
{

/// The kinds of animator parameters, as the simulation's requests number them.
struct AnimatorKind
{
    static constexpr int Bool = 1;
    static constexpr int Trigger = 2;
    static constexpr int Float = 3;
    static constexpr int Int = 4;
};

/// Sets a bool, or sets or resets a trigger. Other kinds, and a missing animator, are ignored.
inline void SetAnimatorFlag(Animator* animator, std::string_view name, int kind, bool value)
{
    if (!animator)
        return;
    if (kind == AnimatorKind::Bool)
        animator->SetBool(name, value);
    else if (kind == AnimatorKind::Trigger)
        value ? animator->SetTrigger(name) : animator->ResetTrigger(name);
}

/// The parameters of a chef's animator controller.
struct NewPlayerAnimationConfig
{
    static constexpr std::string_view RunBool = "Run";
    static constexpr std::string_view DashBool = "Dash";
    static constexpr std::string_view CutBool = "Cut";
    static constexpr std::string_view ServerModeFloat = "Sp"; ///< 0 normal, 1 serving, 2 dancing
    static constexpr std::string_view WashBool = "Wash";
    static constexpr std::string_view RebornTrigger = "reborn";
    static constexpr std::string_view FallTirgger = "Fall";
    static constexpr std::string_view HitPoPoBool = "HitPoPo";
    static constexpr std::string_view StandUpTirgger = "Stand";
    static constexpr std::string_view ThrowTrigger = "Throw";
    static constexpr std::string_view HurtTrigger = "Hurt";
    static constexpr std::string_view WaveTrigger = "Wave";
    static constexpr std::string_view DizzyBool = "Dizzy";
    static constexpr std::string_view BombBool = "Bomb";
    static constexpr std::string_view Dead = "Dead";
    static constexpr std::string_view CutSpeedFloat = "CutSpeed";
    static constexpr std::string_view HitLightning = "HitLightning";
    static constexpr std::string_view PreCatch = "PreCatch";
    static constexpr std::string_view PreDrop = "PreDrop";
    static constexpr std::string_view PreCut = "PreCut";
    static constexpr std::string_view Catch = "Catch";
    static constexpr std::string_view IsWolf = "IsWolf";
    static constexpr std::string_view FishingUp = "FishingUp";

    static constexpr int UpperBodyLayer = 1;
    static constexpr float FrameTime = 1000.0f / 60; ///< in milliseconds
};

/// The parameters of an NPC's animator controller; all are bools.
struct NpcAnimationConfig
{
    static constexpr std::string_view RunBool = "Run";
    static constexpr std::string_view Throw = "Throw";
    static constexpr std::string_view Take = "Take";
    static constexpr std::string_view BlackCatAnger = "BlackCatAnger";
    static constexpr std::string_view BlackCatHappy = "BlackCatHappy01";
    static constexpr std::string_view BlackCatVeryHappy = "BlackCatHappy02";
};

} // namespace brigade
