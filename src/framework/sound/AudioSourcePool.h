#pragma once

#include "platform/audio/AudioSource.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/Transform.h"

#include <utility>
#include <vector>

namespace brigade
{

/// A bounded pool of audio sources, each on a scene object of its own.
class AudioSourcePool
{
public:
    /// With 0, any source that is not playing; else the source of that id, playing or not. A missing one is created
    /// while the pool has room; null when it has none.
    AudioSource* GetAudioSource(int id);

    /// How many sources there may be from now on; those above it stay.
    void SetAudioMaxNumber(int number) { mAudioMaxNumber = number; }

    /// The parent of new sources.
    void SetParent(Transform& parent) { mParent = &parent; }

    /// Moves all sources, and those to come.
    void SetPosition(Vector3 position);

    /// Gives all sources, and those to come, a group.
    void SetMixerGroup(const std::shared_ptr<const AudioMixerGroup>& group);

    /// Stops the source and takes its clip away.
    static void StopSound(AudioSource& source);

    void StopAll();

    /// Destroys the sources that are not playing; with stopSound, all of them.
    void Clear(bool stopSound);

private:
    AudioSource& Create(int id);
    void ForgetDestroyed();

    std::vector<std::pair<int, Handle<AudioSource>>> mSources;
    int mAudioMaxNumber = 5;
    int mNextId = 100;
    Handle<Transform> mParent;
    Vector3 mPosition;
    std::shared_ptr<const AudioMixerGroup> mGroup;
};

} // namespace brigade
