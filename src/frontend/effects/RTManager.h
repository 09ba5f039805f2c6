#pragma once

#include "core/Singleton.h"
#include "frontend/effects/RTRoot.h"

#include <map>

namespace brigade
{

/// Hands preview stages out to the scripts, under indexes that are never used twice. An unknown index is ignored.
class RTManager : public Singleton<RTManager>
{
public:
    /// Shows a model in an image. Without a size the texture has the default one.
    int CreatRt(SceneObject* model, float scale, int rotation, RawImage* image, int width, int height);

    /// Replaces the model.
    void ResetRt(int index, SceneObject* model, float scale, int rotation);
    void SetEffRt(int index, SceneObject* effect, float scale, int rotation);
    void ReleaseRt(int index);

    /// The stages end with their scene.
    void Clear() override {}

private:
    RTRoot* Find(int index) const;

    std::map<int, Handle<RTRoot>> mRoots;
    int mLastIndex = 0;
};

} // namespace brigade
