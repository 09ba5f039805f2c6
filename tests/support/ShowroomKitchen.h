#pragma once

#include "platform/FrameLoop.h"
#include "platform/assets/LooseAssets.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/SceneManager.h"
#include "platform/scene/Transform.h"
#include "support/ControlsPanel.h"

namespace brigade
{

/// The sample game's showroom kitchen with a panel of controls over it. Needs BRIGADE_SAMPLE_ASSETS.
class ShowroomKitchen
{
public:
    explicit ShowroomKitchen(LooseAssets& assets)
    {
        assets.AddFolder(BRIGADE_SAMPLE_ASSETS);
        AssetSource::Load<Blueprint>("Showroom/Kitchen.scene")->InstantiateScene();
        Blueprint::Parse(ControlsPanel)->Instantiate();
    }

    /// Runs a frame in which the children of a group of the scene sway.
    void RunFrame(const char* group)
    {
        mSway = -mSway;
        const Transform& moving = SceneManager::Find(group)->GetTransform();
        for (int i = 0; i < moving.ChildCount(); ++i)
            moving.GetChild(i)->SetLocalPosition(moving.GetChild(i)->LocalPosition() + Vector3{mSway, 0, 0});
        FrameLoop::Run(1.0 / 30);
    }

private:
    float mSway = 0.01f;
};

} // namespace brigade
