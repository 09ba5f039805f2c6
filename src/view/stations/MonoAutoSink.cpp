/*
 * Keeps the dirty pile and the effects of a sink, and leaves the clean pile to its base classes.
 * Plates enter and leave through PutContent2 and TakeContent2, and each change goes through
 * AdjustDirtyContentsOrder, which restacks the pile and switches the washing effect.
 */
#include "view/stations/MonoAutoSink.h"

#include "battleinfo.pb.h"
#include "view/base/DB_RES_CONST.h"
#include "view/model/BindPointType.h"

#include <algorithm>

namespace brigade
{

void MonoAutoSink::MonoRebind(SceneObject& object)
{
    MonoStation::MonoRebind(object);
    // The qualified call gets the base class's point; the override in this class would return that
    // of the clean pile.
    mAttachPoint2 = MonoStation::GetAttachPoint();
    if (PBStation && PBStation->particle_working() > 0)
        mWashingPuff = PooledObject(PBStation->particle_working(), mAttachPoint2.Get());
    Show(mWashingPuff.Get(), false);

    Transform* const effectPoint = GetBindPoint(BindPointType::VFXPoint);
    mPuff = ParticleEffect(DB_RES_CONST::FinishPuff, effectPoint);
    mWashingPenguin = PooledObject(DB_RES_CONST::WashingPenguin, effectPoint);
}

void MonoAutoSink::MonoClear()
{
    mWashingPuff.Reset();
    mPuff = {};
    mWashingPenguin.Reset();
    mDirtyContents.clear();
    MonoStation::MonoClear();
}

void MonoAutoSink::Update()
{
    MonoPlateTable::Update();
    // A new round takes the dirty plates away without a word to the sink.
    if (std::ranges::any_of(mDirtyContents, [](const Handle<MonoMoveable>& plate) { return !plate; }))
        AdjustDirtyContentsOrder();
}

Transform* MonoAutoSink::GetAttachPoint()
{
    return GetBindPoint(BindPointType::AttachPoint2);
}

void MonoAutoSink::PutContent2(MonoMoveable& content, bool head)
{
    // Read before the parent changes, then applied as the local yaw with the other angles at zero:
    // (10, 90, 5) becomes (0, 90, 0).
    const float yaw = content.Rotation().y;
    content.SetParent(mAttachPoint2.Get(), false);
    content.transform->SetLocalEulerAngles({0, yaw, 0});
    mDirtyContents.emplace(head ? mDirtyContents.begin() : mDirtyContents.end(), &content);
    AdjustDirtyContentsOrder();
}

void MonoAutoSink::TakeContent2(MonoMoveable& content)
{
    std::erase_if(mDirtyContents, [&](const Handle<MonoMoveable>& plate) { return plate.Get() == &content; });
    mPuff.Play();
    AdjustDirtyContentsOrder();
}

void MonoAutoSink::AdjustDirtyContentsOrder()
{
    // Plates that no longer exist go first, so that they neither take up a place in the stack nor
    // keep the effect on.
    std::erase_if(mDirtyContents, [](const Handle<MonoMoveable>& plate) { return !plate; });
    Stack(mDirtyContents);
    Show(mWashingPuff.Get(), !mDirtyContents.empty());
}

} // namespace brigade
