#pragma once

#include "platform/animation/Animator.h"

#include <string_view>

namespace brigade
{

/// Animator calls by name. Hashing a name is cheaper than looking it up, so there is no cache.
struct AnimatorStringToHash
{
    static constexpr int StringToHash(std::string_view name) { return Animator::StringToHash(name); }
    static void SetTrigger(Animator& animator, std::string_view name) { animator.SetTrigger(name); }
    static void Play(Animator& animator, std::string_view name) { animator.Play(name); }
    static void SetFloat(Animator& animator, std::string_view name, float value) { animator.SetFloat(name, value); }
};

} // namespace brigade
