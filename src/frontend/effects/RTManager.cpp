/*
 * Lends pooled stages to the scripts and finds them again by index. CreatRt takes a stage from the
 * pool, prepares it and stores a handle; later calls look it up, and ReleaseRt empties it and puts
 * it back.
 */
#include "frontend/effects/RTManager.h"

#include "framework/resources/InstancePoolManager.h"

namespace brigade
{

int RTManager::CreatRt(SceneObject* model, float scale, int rotation, RawImage* image, int width, int height)
{
    constexpr int StageResourceId = 10001028;
    const int index = ++mLastIndex;
    // Drops the entries whose stage has ended with its scene.
    std::erase_if(mRoots, [](const auto& entry) { return !entry.second; });

    SceneObject* const stage = InstancePoolManager::Instance()->Get(StageResourceId, nullptr);
    RTRoot* const root = stage ? stage->GetComponent<RTRoot>() : nullptr;
    if (!root)
    {
        InstancePoolManager::Instance()->Put(stage);
        // The index is used up all the same, but never stored, so later calls with it do nothing.
        return index;
    }
    // Must precede SetIndex, which otherwise creates the default texture. A width of 512 with a
    // height of 0 also gets the default.
    if (width > 0 && height > 0)
        root->SetRenderTexture(width, height);
    root->SetIndex(index);
    root->SetHeroModel(model, scale, rotation, image);
    mRoots[index] = root;
    return index;
}

RTRoot* RTManager::Find(int index) const
{
    const auto found = mRoots.find(index);
    return found == mRoots.end() ? nullptr : found->second.Get();
}

void RTManager::ResetRt(int index, SceneObject* model, float scale, int rotation)
{
    if (RTRoot* const root = Find(index))
        root->SetHeroModel(model, scale, rotation, nullptr);
}

void RTManager::SetEffRt(int index, SceneObject* effect, float scale, int rotation)
{
    if (RTRoot* const root = Find(index))
        root->SetEffObj(effect, scale, rotation);
}

void RTManager::ReleaseRt(int index)
{
    RTRoot* const root = Find(index);
    mRoots.erase(index);
    if (!root)
        return;
    // Emptied before it goes back, so the pool gets a stage without guests or texture.
    root->Release();
    InstancePoolManager::Instance()->Put(&root->Object());
}

} // namespace brigade
