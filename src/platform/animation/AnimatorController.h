#pragma once

#include "platform/animation/AnimationClip.h"
#include "platform/animation/AnimatorId.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace brigade
{

enum class AnimatorParameterType
{
    Bool,
    Trigger, ///< stays set until a transition takes it
    Float,
    Int
};

struct AnimatorParameter
{
    std::string name;
    AnimatorId id;
    AnimatorParameterType type;
    double defaultValue = 0;
};

/// The state machines of an animator: a ".controller" file, whose notation docs/assets.md explains. An override
/// controller is a copy of another with some clips replaced.
class AnimatorController : public Asset
{
public:
    static constexpr int None = -1;

    struct NamedClip
    {
        std::string name; ///< of its file without the extension, or of the state that holds it
        std::shared_ptr<const AnimationClip> clip;
    };

    struct State
    {
        AnimatorId id;
        int clip = None; ///< index into Clips
        float speed = 1;
        int speedParameter = None;                      ///< multiplies the speed
        std::shared_ptr<const JsonDocument> behaviours; ///< from which each animator makes its own; may be null
    };

    struct Condition
    {
        int parameter;
        char comparison; ///< '<', '>', '=', or '!' for unequal
        double value;
    };

    struct Transition
    {
        std::vector<int> from; ///< empty for any state
        int to = 0;
        std::vector<Condition> conditions;
        bool hasTrigger = false;
        std::optional<float> exitTime; ///< normalised
        float fade = 0.1f;             ///< in seconds
    };

    struct Layer
    {
        float weight = 1;
        std::vector<State> states;           ///< it begins in the first
        std::vector<Transition> transitions; ///< by priority
    };

    /// Throws when the value is no controller.
    static std::shared_ptr<AnimatorController> Read(const JsonValue& json);

    const std::vector<AnimatorParameter>& Parameters() const { return mParameters; }
    const std::vector<Layer>& GetLayers() const { return mLayers; }

    /// What the states play. A replacing clip goes by the name of the one that it replaces.
    const std::vector<NamedClip>& Clips() const { return mClips; }

    /// The replacing clips alone; empty unless it is an override controller.
    const std::vector<NamedClip>& Overrides() const { return mOverrides; }

    /// The index of a parameter, or None.
    int FindParameter(AnimatorId id) const;

    /// The index of a state in its layer, or None.
    static int FindState(const Layer& layer, AnimatorId id);

private:
    void ReadOverrides(const JsonValue& json);
    void ReadParameters(const JsonValue& json);
    void ReadLayer(const JsonValue& json);
    State ReadState(const std::string& name, const JsonValue& json);
    Transition ReadTransition(const Layer& layer, const JsonValue& json) const;
    Condition ReadCondition(std::string_view text) const;
    int RequireParameter(std::string_view name) const;

    std::vector<AnimatorParameter> mParameters;
    std::vector<Layer> mLayers;
    std::vector<NamedClip> mClips;
    std::vector<NamedClip> mOverrides;
};

} // namespace brigade
