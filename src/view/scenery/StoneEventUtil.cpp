/*
 * Swaps the materials of a numbered group of scene objects for stone, which Start loads. Both the
 * direct call and the animation event end in EnableStoneGroup.
 */
#include "view/scenery/StoneEventUtil.h"

#include "framework/resources/ResManager.h"
#include "platform/render/MeshRenderer.h"
#include "platform/scene/Fields.h"
#include "view/base/DB_RES_CONST.h"

namespace brigade
{

void StoneEventUtil::StoneGroup::Describe(Fields& fields)
{
    fields("StoneObjects", StoneObjects);
}

void StoneEventUtil::Describe(Fields& fields)
{
    fields("StoneGroups", StoneGroups);
}

void StoneEventUtil::Start()
{
    StoneMaterial = ResManager::Load<Material>(DB_RES_CONST::Mat_ENDE_Stone);
}

void StoneEventUtil::EnableStoneGroup(int index)
{
    // Before Start the material is normally still empty, and the call does nothing. With three
    // groups, the indexes 1 to 3 pass, and 3 reads StoneGroups[2].
    if (!StoneMaterial || index < 1 || index > std::ssize(StoneGroups))
        return;
    for (const auto& object : StoneGroups[index - 1].StoneObjects)
        if (object)
            for (MeshRenderer* const renderer : object->GetComponentsInChildren<MeshRenderer>())
                renderer->SetSharedMaterial(StoneMaterial);
}

void StoneEventUtil::OnAnimationEvent(const AnimationEvent& event)
{
    if (event.name == "EnableStoneGroup")
        EnableStoneGroup(event.intParameter);
}

} // namespace brigade
