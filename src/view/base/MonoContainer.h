#pragma once

#include "battle/types/ContainerType.h"
#include "view/base/DelayedCall.h"
#include "view/base/MonoMoveable.h"

namespace brigade
{

/// The view of an object that holds others: a chef, an NPC, a station or a utensil. `handler` is the acting chef's
/// guid.
class MonoContainer : public MonoMoveable
{
public:
    explicit MonoContainer(ContainerType type);

    void MonoRebind(SceneObject& object) override;
    void MonoReset(KitchenUtensilState state) override;
    void MonoClear() override;
    /// A new state stops the sounds of the old one.
    bool ChangeState(KitchenUtensilState state) override;
    void ClearIcon() override;
    void SetHighLight(bool highLight, bool forbidden, MonoContainer* mono) override;

    virtual ContainerType GetVirtualType() const { return _containerType; }
    virtual Transform* GetAttachPoint();
    /// Hangs all contents under the attach point again.
    virtual void ResetContentsTransform();
    virtual void PutContent(MonoMoveable& content, int handler, bool top);
    virtual void TakeContent(MonoMoveable& content, int handler);
    /// The second list, which only the sink has.
    virtual void PutContent2(MonoMoveable& /*content*/, bool /*top*/) {}
    virtual void TakeContent2(MonoMoveable& /*content*/) {}
    /// The container has handed out a new food.
    virtual void SpecialTakeOut(int /*handler*/, int /*param*/) {}

    /// Bottom first.
    const std::vector<Handle<MonoMoveable>>& Contents() const { return _contents; }
    /// Null when it is empty.
    MonoMoveable* GetTopContent() const { return _contents.empty() ? nullptr : _contents.back().Get(); }
    /// Drops a content from the list and touches nothing else.
    void ForgetContent(const MonoMoveable& content);
    /// That of the battle object; 0 when it is gone.
    int Capacity() const;

    /// Plays `startAudio`, if any, and half a second later loops `workingAudio`; for the watched team only.
    void PlayStartLoopSound(KitchenUtensilState state, int startAudio, int workingAudio);
    /// Plays a sound once, for the watched team only.
    void PlaySound(KitchenUtensilState state, int soundResId);
    /// Stops the loops and cancels one that is yet to start.
    void StopAllSound();
    /// Starts or ends the working loop when another team is watched than before.
    void RefreshWorkingSound();

protected:
    /// Adds a content to the list and touches nothing else. Throws when it is this container or holds it.
    void ListContent(MonoMoveable& content, bool top);

    const ContainerType _containerType;
    std::vector<Handle<MonoMoveable>> _contents;
    DelayedCall mWorkingAudioTimer;

private:
    /// The loop of the current state.
    struct WorkingSound
    {
        KitchenUtensilState state = KitchenUtensilState::Idle;
        int resId = 0; ///< 0 for none
        bool isWatched = false;
    };
    WorkingSound mWorkingSound;
};

} // namespace brigade
