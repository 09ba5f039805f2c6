/*
 * Finds an object's effect data by its name and serves the requests of the player it derives from.
 * Awake loads and parses the data once, and PlayAnimation then looks each name up in it. Instances
 * come from the pool and go back to it, while materials and clips are loaded under one resource
 * root.
 */
#include "view/afx/AFXSceneBehaviour.h"

#include "framework/resources/InstancePoolManager.h"
#include "framework/resources/ResManager.h"
#include "framework/sound/AudioManager.h"
#include <PB_AFXData.pb.h>
#include <algorithm>

namespace brigade
{

namespace
{

constexpr const char* AfxResourceRoot = "Assets/ABResources/";

} // namespace

void AFXSceneBehaviour::Awake()
{
    AFXBehaviour::Awake();

    const std::string& objectName = Object().Name();
    const std::size_t clone = objectName.find("(Clone)");
    // "Hero(Clone)" gives "Data/@Afx/UI/Afx_Hero.bytes". A name that begins with "(Clone)" is kept
    // whole, as cutting there would leave nothing.
    const std::string path =
        "Data/@Afx/UI/Afx_" + objectName.substr(0, clone == 0 ? std::string::npos : clone) + ".bytes";
    const auto file = ResManager::Load<TextAsset>(path, ResLoaderType::Add);
    // The data is parsed into a local first, so a failed parse leaves mPbAfx null and names play
    // as bare animations.
    if (auto data = std::make_shared<PB_AFXData::PB_AFX>(); file && data->ParseFromString(file->Bytes()))
        mPbAfx = std::move(data);
}

void AFXSceneBehaviour::PlayAnimation(const std::string& name, bool force)
{
    // Keys and values are parallel lists; with 3 keys and 2 values only the first 2 pairs count.
    // The first matching key wins.
    const int count = mPbAfx ? std::min(mPbAfx->afxkeys_size(), mPbAfx->afxvalues_size()) : 0;
    for (int i = 0; i < count; ++i)
        if (mPbAfx->afxkeys(i) == name)
            return PlayAnimation(mPbAfx->afxvalues(i));
    PlayOnlyAnimation(name, force);
}

SceneObject* AFXSceneBehaviour::CreateSceneObject(const std::string& name)
{
    SceneObject* const instance = InstancePoolManager::Instance()->Get(name, nullptr);
    if (instance)
        instance->SetLayer(Object().Layer());
    return instance;
}

void AFXSceneBehaviour::ReleaseSceneObject(SceneObject& object)
{
    InstancePoolManager::Instance()->Put(&object);
}

std::shared_ptr<Material> AFXSceneBehaviour::CreateMaterial(const std::string& name)
{
    return ResManager::Load<Material>(AfxResourceRoot + name, ResLoaderType::Add);
}

std::shared_ptr<AudioClip> AFXSceneBehaviour::CreateAudioClip(const std::string& name)
{
    return ResManager::Load<AudioClip>(AfxResourceRoot + name, ResLoaderType::Add);
}

AudioSource* AFXSceneBehaviour::PlayAudioClip(const std::shared_ptr<AudioClip>& clip, float /*volume*/,
                                              float fadeInTime)
{
    return AudioManager::Instance()->PlaySound(clip, AudioSourceType::Effect, false, fadeInTime);
}

void AFXSceneBehaviour::StopAudioClip(AudioSource& source, float fadeOutTime)
{
    AudioManager::Instance()->StopSound(source, fadeOutTime);
}

} // namespace brigade
