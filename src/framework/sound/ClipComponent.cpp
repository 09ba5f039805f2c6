/*
 * Loads the clip from mClipPath on Awake; until then Clip() is null.
 */
#include "framework/sound/ClipComponent.h"

#include "framework/resources/ResManager.h"

namespace brigade
{

void ClipComponent::Awake()
{
    mClip = ResManager::Load<AudioClip>(mClipPath, ResLoaderType::Add);
}

} // namespace brigade
