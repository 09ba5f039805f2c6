#pragma once

#include "frontend/widgets/CircleLayoutGroup.h"
#include "platform/script/ScriptSlot.h"
#include "platform/ui/PointerHandler.h"

#include <optional>
#include <utility>

namespace brigade
{

/// Turns a ring of items by drags or by itself, and snaps it to the nearest item when it is let go.
class CircleScrollRect : public Component, public DragHandler
{
public:
    Handle<CircleLayoutGroup> circleListGroup;
    ScriptSlot<void(int)> OnChildSelect; ///< after each snap, with the item in front
    int currentIndex = 0;                ///< what the last snap chose
    float attachSpeed = 1;               ///< 1 snaps at 6 degrees a frame
    float dragSpeed = 1;
    float autoMoveSpeed = 1;
    bool AutoMove = false;
    bool mIsDragging = false;

    /// Brings an item to the front at once, without telling OnChildSelect. It ends a snap.
    void SetSelectIndex(int index);

    /// The id of the snap that is under way; nothing without one.
    std::optional<int> SnapRoutine() const { return mSnapRoutine ? std::optional(mSnapRoutine) : std::nullopt; }

    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override { Turn(event.delta.x * dragSpeed * -0.005f); }
    void OnEndDrag(const PointerEvent& event) override;

protected:
    void Describe(Fields& fields) override;
    void Update() override;

private:
    bool HasItems() const { return circleListGroup && circleListGroup->GetItemCount() > 0; }
    void Turn(float angle);
    void Show(int index);
    void StopSnap() { StopRoutine(std::exchange(mSnapRoutine, 0)); }
    Routine<> Snap();

    int mSnapRoutine = 0;
};

} // namespace brigade
