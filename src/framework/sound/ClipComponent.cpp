#include "framework/sound/ClipComponent.h"

#include "framework/ResManager.h"

namespace brigade
{

void ClipComponent::Awake()
{
    mClip = ResManager::Load<AudioClip>(mClipPath, ResLoaderType::Add);
}

} // namespace brigade
