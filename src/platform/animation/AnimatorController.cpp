/*
 * Turns the JSON of a controller into flat vectors in which states, clips and parameters refer to
 * one another by index. With a "base" it copies a finished controller and exchanges clips;
 * otherwise it reads the parameters, then the root object as the first layer, then whatever stands
 * under "layers". The parameters have to come first, because states and conditions look them up
 * while they are being read, and within a layer the states precede the transitions for the same
 * reason. A state or parameter that cannot be found throws and ends the whole reading.
 */
#include "platform/animation/AnimatorController.h"

#include "core/Console.h"
#include "platform/assets/AssetSource.h"
#include "platform/io/JsonMistakes.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <sstream>
#include <stdexcept>

namespace brigade
{
namespace
{

/// A clip by its path or in place. Null when the file is missing or broken: its state then leaves the model at rest.
std::shared_ptr<const AnimationClip> ReadClip(const JsonValue& json)
{
    return json.IsString() ? AssetSource::Load<AnimationClip>(json.GetString()) : AnimationClip::Read(json);
}

// Throws instead of returning None, so the indices kept in a transition can be used on the layer's
// states without another check.
int RequireState(const AnimatorController::Layer& layer, const JsonValue& name)
{
    const int state = AnimatorController::FindState(layer, name.GetString());
    if (state == AnimatorController::None)
        throw std::runtime_error("there is no state " + name.Get<std::string>());
    return state;
}

} // namespace

std::shared_ptr<AnimatorController> AnimatorController::Read(const JsonValue& json)
{
    auto controller = std::make_shared<AnimatorController>();
    // The presence of "base" alone decides: parameters, states or layers written beside it are not
    // read.
    if (Json::Find(json, "base"))
    {
        controller->ReadOverrides(json);
        return controller;
    }

    controller->ReadParameters(json);
    controller->ReadLayer(json);
    if (const JsonValue* const layers = Json::Find(json, "layers"))
        for (const JsonValue& layer : layers->GetArray())
            controller->ReadLayer(layer);
    return controller;
}

int AnimatorController::FindParameter(AnimatorId id) const
{
    // Ids compare by hash alone. Of two parameters with the same name the earlier one is found,
    // and the later one is never reached this way.
    const auto found = std::ranges::find(mParameters, id, &AnimatorParameter::id);
    return found == mParameters.end() ? None : static_cast<int>(found - mParameters.begin());
}

int AnimatorController::FindState(const Layer& layer, AnimatorId id)
{
    const auto found = std::ranges::find(layer.states, id, &State::id);
    return found == layer.states.end() ? None : static_cast<int>(found - layer.states.begin());
}

void AnimatorController::ReadOverrides(const JsonValue& json)
{
    const auto base = AssetSource::Load<AnimatorController>(json["base"].GetString());
    if (!base)
        throw std::runtime_error("an override controller has no base");
    // The states keep their clip indices, so mClips must keep its length and order; only the
    // pointers in it are exchanged. The base is left as it was. If it has overrides of its own,
    // they arrive already applied in its clips, and its mOverrides is not taken over.
    mParameters = base->mParameters;
    mLayers = base->mLayers;
    mClips = base->mClips;

    const JsonValue* const overrides = Json::Find(json, "overrides");
    if (!overrides)
        return;
    for (const auto& [name, clip] : overrides->GetObject())
    {
        // An override whose clip could not be read is still listed, but the base's clip stays in
        // use. The loop does not stop at the first match, because states that play the same file
        // each have an entry of that name.
        const NamedClip& replacement = mOverrides.emplace_back(NamedClip{name.Get<std::string>(), ReadClip(clip)});
        for (NamedClip& replaced : mClips)
            if (replaced.name == replacement.name && replacement.clip)
                replaced.clip = replacement.clip;
    }
}

// Indices follow the order of the kinds here: bools, triggers, floats, ints. The first two are
// arrays of names and start at 0; the other two are objects that give each name its default.
void AnimatorController::ReadParameters(const JsonValue& json)
{
    using enum AnimatorParameterType;
    for (const auto& [key, type] : {std::pair{"bools", Bool}, {"triggers", Trigger}, {"floats", Float}, {"ints", Int}})
    {
        const JsonValue* const list = Json::Find(json, key);
        if (list && (type == Bool || type == Trigger))
            for (const JsonValue& name : list->GetArray())
                mParameters.push_back({name.GetString(), name.GetString(), type});
        else if (list)
            for (const auto& [name, value] : list->GetObject())
                mParameters.push_back({name.GetString(), name.GetString(), type,
                                       type == Int ? static_cast<double>(value.GetInt()) : value.GetFloat()});
    }
}

void AnimatorController::ReadLayer(const JsonValue& json)
{
    const JsonValue* const states = Json::Find(json, "states");
    // An empty object is refused as well, since an AnimatorLayer starts in state 0 without asking
    // whether there is one.
    if (!states || states->ObjectEmpty())
        throw std::runtime_error("a layer of a controller has no states");

    // The reference holds until the end, because reading states and transitions adds to mClips and
    // to this layer but not to mLayers.
    Layer& layer = mLayers.emplace_back();
    layer.weight = std::clamp(Json::Get(json, "weight", 1.0f), 0.0f, 1.0f);
    for (const auto& [name, state] : states->GetObject())
        layer.states.push_back(ReadState(name.Get<std::string>(), state));
    if (const JsonValue* const transitions = Json::Find(json, "transitions"))
        for (const JsonValue& transition : transitions->GetArray())
        {
            if (Json::Find(transition, "to"))
                layer.transitions.push_back(ReadTransition(layer, transition));
            else
            {
                JsonMistakes::Ignore(transition);
                Console::Write(LogLevel::Error, "A transition lacks its \"to\": " + Json::Write(transition));
            }
        }
}

// Besides returning the state, this appends its clip to mClips. Each state with a clip gets its
// own entry, even for a shared file or a clip that came out null, so the index is valid but the
// pointer behind it may not be.
AnimatorController::State AnimatorController::ReadState(const std::string& name, const JsonValue& json)
{
    State state;
    state.id = name;

    // The state is the path of its clip, or names it, or is the clip itself.
    const bool isClip = json.IsString() || Json::Find(json, "tracks") || Json::Find(json, "length");
    if (const JsonValue* const source = isClip ? &json : Json::Find(json, "clip"))
    {
        state.clip = static_cast<int>(mClips.size());
        // Overrides are matched against this name: "hero/run.anim" becomes "run", while a clip
        // written in place takes the name of its state.
        mClips.push_back({source->IsString() ? std::filesystem::path(source->GetString()).stem().string() : name,
                          ReadClip(*source)});
    }

    // A string names a parameter and leaves the fixed speed at 1, so the parameter's value alone
    // sets the pace.
    if (const JsonValue* const speed = Json::Find(json, "speed"); speed && speed->IsString())
        state.speedParameter = RequireParameter(speed->GetString());
    else if (speed)
        state.speed = speed->GetFloat();

    if (const JsonValue* const behaviours = Json::Find(json, "behaviours"))
    {
        if (!behaviours->IsObject())
            throw std::runtime_error("the behaviours of a state are not an object");
        // A deep copy with an allocator of its own, so that the state does not depend on the
        // document being read, which may be gone when an animator makes its behaviours.
        const auto copy = std::make_shared<JsonDocument>();
        copy->CopyFrom(*behaviours, copy->GetAllocator());
        state.behaviours = copy;
    }
    return state;
}

AnimatorController::Transition AnimatorController::ReadTransition(const Layer& layer, const JsonValue& json) const
{
    Transition transition;
    transition.to = RequireState(layer, json["to"]);
    transition.fade = Json::Get(json, "fade", transition.fade);
    // Left unset when absent, which differs from 0: AnimatorLayer::Choose may then wait for the
    // end of a clip that does not loop, whereas a written 0 never waits.
    if (const JsonValue* const exitTime = Json::Find(json, "exitTime"))
        transition.exitTime = exitTime->GetFloat();

    // Without "from", or with an empty array, the list stays empty and the transition applies in
    // any state.
    if (const JsonValue* const from = Json::Find(json, "from"); from && from->IsString())
        transition.from = {RequireState(layer, *from)};
    else if (from)
        for (const JsonValue& name : from->GetArray())
            transition.from.push_back(RequireState(layer, name));

    // Whitespace separates the conditions, and all of them must hold: "speed>0.5 !dead" makes two.
    // A condition therefore has no spaces inside; in "speed > 1" the lone ">" throws.
    std::istringstream words(Json::Get(json, "if", std::string()));
    for (std::string word; words >> word;)
    {
        const Condition& condition = transition.conditions.emplace_back(ReadCondition(word));
        // A trigger counts only when the transition waits for it to be set. "fire" is stored with
        // '!' and counts; "!fire" is stored with '=' and does not.
        if (mParameters[condition.parameter].type == AnimatorParameterType::Trigger && condition.comparison == '!')
            transition.hasTrigger = true;
    }
    return transition;
}

// A bare name is short for unequal to 0 and a leading '!' for equal to 0, which suits bools and
// triggers held as numbers.
AnimatorController::Condition AnimatorController::ReadCondition(std::string_view text) const
{
    if (text.starts_with('!'))
        return {RequireParameter(text.substr(1)), '=', 0};
    const auto sign = text.find_first_of("<>=!");
    if (sign == text.npos)
        return {RequireParameter(text), '!', 0};

    // Only "!=" is two characters long: "ammo!=3" leaves "3". With "ammo>=3" the rest is "=3",
    // which is no number, and the check below throws.
    const std::string_view number = text.substr(sign + (text.substr(sign).starts_with("!=") ? 2 : 1));
    float value = 0;
    // The number must reach to the end of the word, so "2x" is refused although it begins with a
    // number.
    const auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
    if (error != std::errc() || end != number.data() + number.size())
        throw std::runtime_error(std::string(text) + " is no condition");
    return {RequireParameter(text.substr(0, sign)), text[sign], value};
}

int AnimatorController::RequireParameter(std::string_view name) const
{
    const int parameter = FindParameter(name);
    if (parameter == None)
        throw std::runtime_error("there is no parameter " + std::string(name));
    return parameter;
}

} // namespace brigade
