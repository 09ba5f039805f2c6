/*
 * Resolves a body part to a transform and hands two animation events to callbacks. A part goes
 * through Find, and calc_pos falls back to the model's own transform, so its callers always get
 * one.
 */
#include "view/model/CustomBindPos.h"

#include "platform/animation/AnimationClip.h"
#include "platform/scene/Fields.h"
#include <fmt/core.h>
#include <utility>

namespace brigade
{

Transform& CustomBindPos::calc_pos(BodyPos position) const
{
    Transform* const part = Find(position);
    return part ? *part : GetTransform();
}

Transform* CustomBindPos::Find(BodyPos position) const
{
    // Indexed by the value of BodyPos, so the order must follow the enum from Head to FirePos.
    const std::array parts{&body, &spine, &chest, &body, &leftHand, &rightHand, &foot, &weapon, &firePos};
    if (const auto index = static_cast<std::size_t>(position); index < parts.size())
        return parts[index]->Get();
    // Custom03 is 12 and Custom01 is 10, which gives custom[2], the field "custom03".
    if (position >= BodyPos::Custom01 && position <= BodyPos::Custom10)
        return custom[static_cast<int>(position) - static_cast<int>(BodyPos::Custom01)].Get();
    return position == BodyPos::Pivot ? GetTransform().Find("Pivot") : nullptr;
}

void CustomBindPos::AttrShoot()
{
    // The member is emptied before the call, so a callback that sets a new onAnimShoot does not
    // lose it.
    if (const auto callback = std::exchange(onAnimShoot, nullptr))
        callback();
}

void CustomBindPos::AttrReload()
{
    // Calls a copy, so the callback may replace onAnimReload while it runs.
    if (const auto callback = onAnimReload)
        callback();
}

void CustomBindPos::OnAnimationEvent(const AnimationEvent& event)
{
    if (event.name == "AttrShoot")
        AttrShoot();
    else if (event.name == "AttrReload")
        AttrReload();
}

void CustomBindPos::Describe(Fields& fields)
{
    fields("head", head);
    fields("spine", spine);
    fields("chest", chest);
    fields("body", body);
    fields("leftHand", leftHand);
    fields("rightHand", rightHand);
    fields("foot", foot);
    fields("weapon", weapon);
    for (std::size_t i = 0; i < custom.size(); ++i)
        fields(fmt::format("custom{0:02}", i + 1), custom[i]);
    fields("firePos", firePos);
    fields("pivot", pivot);
}

} // namespace brigade
