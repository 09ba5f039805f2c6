/*
 * Hands out audio sources from a bounded list and creates one on a new scene object when none
 * fits. The entries are handles that turn empty when their object is destroyed, so the methods
 * that walk the list drop the empty ones first. Position, group and parent are kept as well,
 * because sources created later need them.
 */
#include "framework/sound/AudioSourcePool.h"

namespace brigade
{

AudioSource* AudioSourcePool::GetAudioSource(int id)
{
    ForgetDestroyed();
    for (const auto& [key, source] : mSources)
        if (id == 0 ? !source->IsPlaying() : key == id)
            return source.Get();
    // Ids given out for 0 count up from 100, so a caller's own ids below that do not collide with
    // them.
    return static_cast<int>(mSources.size()) < mAudioMaxNumber ? &Create(id == 0 ? mNextId++ : id) : nullptr;
}

AudioSource& AudioSourcePool::Create(int id)
{
    SceneObject& object = SceneObject::Create("Audio");
    object.GetTransform().SetPosition(mPosition);
    object.GetTransform().SetParent(mParent.Get());
    AudioSource& source = object.AddComponent<AudioSource>();
    source.SetOutputGroup(mGroup);
    mSources.emplace_back(id, source);
    return source;
}

void AudioSourcePool::SetPosition(Vector3 position)
{
    ForgetDestroyed();
    mPosition = position;
    for (const auto& [key, source] : mSources)
        source->GetTransform().SetPosition(position);
}

void AudioSourcePool::SetMixerGroup(const std::shared_ptr<const AudioMixerGroup>& group)
{
    ForgetDestroyed();
    mGroup = group;
    for (const auto& [key, source] : mSources)
        source->SetOutputGroup(group);
}

void AudioSourcePool::StopSound(AudioSource& source)
{
    source.Stop();
    source.SetClip(nullptr);
}

void AudioSourcePool::StopAll()
{
    ForgetDestroyed();
    for (const auto& [key, source] : mSources)
        StopSound(*source);
}

void AudioSourcePool::Clear(bool stopSound)
{
    // Stopped sources no longer play, so the loop below then takes them too.
    if (stopSound)
        StopAll();
    ForgetDestroyed();
    for (const auto& [key, source] : mSources)
        if (!source->IsPlaying())
            source->Object().Destroy();
    ForgetDestroyed();
}

void AudioSourcePool::ForgetDestroyed()
{
    std::erase_if(mSources, [](const auto& entry) { return !entry.second; });
}

} // namespace brigade
