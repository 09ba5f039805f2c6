#pragma once

#include "platform/assets/Asset.h"
#include "platform/scene/AnimationCurve.h"

#include <memory>
#include <string>
#include <vector>

namespace brigade
{

/// What a track moves. Placements count from the rest pose, so one clip fits models of different build: positions and
/// degrees are added to it, and scales multiply it. The others take the track's value as it is.
enum class AnimatedProperty
{
    PositionX,
    PositionY,
    PositionZ,
    RotationX,
    RotationY,
    RotationZ,
    ScaleX,
    ScaleY,
    ScaleZ,
    Active,      ///< on from 0.5 up
    Alpha,       ///< of a CanvasGroup
    FieldOfView, ///< of a Camera
    Value        ///< of an AnimatedValue
};

/// A call that a clip makes when it passes a time.
struct AnimationEvent
{
    float time = 0;
    std::string name;
    int intParameter = 0;
};

/// Keyframed movement of the objects of a model: a ".clip" file.
///
///     {
///       "length": 0.4, "loop": true,
///       "tracks": {"Body": {"position.y": [0, 0.1]}, "Body/Arm": {"rotation.x": [[0, -60], [0.3, 20]]}},
///       "events": [[0.3, "PlayKnifeChop"], [0.35, "Active", 1]]
///     }
///
/// Each value of a track is an AnimationCurve in seconds, and a looping clip closes it. "interpolation" may say
/// "linear" or "step", for the whole clip or beside the tracks of one object.
class AnimationClip : public Asset
{
public:
    struct Track
    {
        std::string path; ///< of the object; "" is the animated one itself
        AnimatedProperty property;
        AnimationCurve curve;
    };

    /// Throws when the value is no clip.
    static std::shared_ptr<AnimationClip> Read(const JsonValue& json);

    /// In seconds.
    float Length() const { return mLength; }
    bool IsLooping() const { return mIsLooping; }
    const std::vector<Track>& Tracks() const { return mTracks; }

    /// The second that shows at a normalised time, which is 1 after one pass.
    float TimeAt(double normalizedTime) const;

    /// Appends the events from one normalised time up to, but without, another; after a jump, only those of one pass.
    void CollectEvents(double from, double to, std::vector<const AnimationEvent*>& events) const;

private:
    void ReadTracks(const std::string& path, const JsonValue& json, const std::string& clipInterpolation);

    float mLength = 1;
    bool mIsLooping = false;
    std::vector<Track> mTracks;
    std::vector<AnimationEvent> mEvents; ///< in the order of their times
};

} // namespace brigade
