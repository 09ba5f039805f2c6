/*
 * Turns JSON into a clip of tracks and time-sorted events, and answers where a normalised time
 * falls in it. Read checks the length before anything else, because the curves are laid out over
 * it and CollectEvents divides by it. Normalised time counts passes, so 2.25 in a looping clip is
 * a quarter into its third pass.
 */
#include "platform/animation/AnimationClip.h"

#include "platform/io/JsonMistakes.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace brigade
{
namespace
{

/// In the order of AnimatedProperty.
constexpr std::string_view PropertyNames[] = {"position.x", "position.y",  "position.z", "rotation.x", "rotation.y",
                                              "rotation.z", "scale.x",     "scale.y",    "scale.z",    "active",
                                              "alpha",      "fieldOfView", "value"};

AnimationCurve::Interpolation InterpolationNamed(const std::string& name)
{
    using enum AnimationCurve::Interpolation;
    if (name != "smooth" && name != "linear" && name != "step")
        throw std::runtime_error("there is no interpolation " + name);
    return name == "smooth" ? Smooth : name == "linear" ? Linear : Step;
}

} // namespace

std::shared_ptr<AnimationClip> AnimationClip::Read(const JsonValue& json)
{
    if (!json.IsObject())
        throw std::runtime_error("a clip is not an object");
    auto clip = std::make_shared<AnimationClip>();
    clip->mLength = Json::Get(json, "length", 1.0f);
    clip->mIsLooping = Json::Get(json, "loop", false);
    // The negated comparison rejects NaN as well, while infinity passes it and needs the second
    // test.
    if (!(clip->mLength >= 0.001f) || !std::isfinite(clip->mLength))
        throw std::runtime_error("a clip has no length");

    const std::string interpolation = Json::Get(json, "interpolation", std::string("smooth"));
    if (const JsonValue* const tracks = Json::Find(json, "tracks"))
        for (const auto& [path, properties] : tracks->GetObject())
            clip->ReadTracks(path.Get<std::string>(), properties, interpolation);

    if (const JsonValue* const events = Json::Find(json, "events"))
        for (const JsonValue& event : events->GetArray())
            clip->mEvents.push_back({std::clamp(event[0].GetFloat(), 0.0f, clip->mLength), event[1].Get<std::string>(),
                                     event.Size() > 2 ? event[2].GetInt() : 0});
    // Stable, so events at the same second, such as several clamped to the end, keep the order of
    // the file.
    std::ranges::stable_sort(clip->mEvents, {}, &AnimationEvent::time);
    return clip;
}

void AnimationClip::ReadTracks(const std::string& path, const JsonValue& json, const std::string& clipInterpolation)
{
    const auto interpolation = InterpolationNamed(Json::Get(json, "interpolation", clipInterpolation));
    for (const auto& [key, keys] : json.GetObject())
    {
        const std::string name = key.Get<std::string>();
        if (name == "interpolation")
            continue;

        // "scale" stands for all three axes.
        for (std::size_t i = 0; i < std::size(PropertyNames); ++i)
            if (PropertyNames[i] == name || (name == "scale" && PropertyNames[i].starts_with(name)))
            {
                JsonMistakes::Note(json, &keys);
                const auto property = static_cast<AnimatedProperty>(i);
                // A switch ignores the chosen interpolation, as there is nothing between on and
                // off to blend through.
                const bool isSwitch = property == AnimatedProperty::Active;
                const AnimationCurve::Layout layout{mLength, mIsLooping,
                                                    isSwitch ? AnimationCurve::Interpolation::Step : interpolation};
                mTracks.push_back({path, property, AnimationCurve::FromJson(keys, layout)});
            }
    }
}

float AnimationClip::TimeAt(double normalizedTime) const
{
    // A looping clip keeps the fraction, so 1.0 shows its start again; the others hold their last
    // second from 1.0 on.
    const double part = mIsLooping ? normalizedTime - std::floor(normalizedTime) : std::clamp(normalizedTime, 0.0, 1.0);
    return static_cast<float>(part) * mLength;
}

void AnimationClip::CollectEvents(double from, double to, std::vector<const AnimationEvent*>& events) const
{
    // What is left of the range spans the end of one pass and the beginning of the next at most.
    if (mIsLooping)
        from = std::max(from, to - 1);
    // From 1.8 to 2.2 this gives pass 1, so an event at a tenth of the length is tried at 1.1 and
    // 2.1, and 2.1 is taken. From exactly 1 it gives pass 0, since an event at the very end of
    // that pass also falls on 1. Without looping, such an event is taken once the range reaches
    // beyond 1.
    const double firstPass = mIsLooping ? std::max(0.0, std::ceil(from) - 1) : 0;
    for (int pass = 0; pass < (mIsLooping ? 2 : 1); ++pass)
        for (const AnimationEvent& event : mEvents)
            if (const double at = firstPass + pass + event.time / mLength; at >= from && at < to)
                events.push_back(&event);
}

} // namespace brigade
