#pragma once

#include "platform/scene/Handle.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/PointerHandler.h"

#include <functional>
#include <string>

namespace brigade
{

/// Turns the model of a rank entry by horizontal drags on its UI element, and tells the scripts of a short tap. Without
/// a model it ignores the pointer.
class RankInputHelper : public Component, public PointerHandler, public DragHandler
{
public:
    int RankPlayerId = 0; ///< for the scripts, like the next
    bool isSelf = false;
    float startThreshold = 0; ///< the pixels that a tap may move
    float sensitive = 1;      ///< degrees for each pixel
    std::function<void(const std::string&)> OnRayCastHit;

    /// From now on the model turns freely; with a reward other than 0, its first child does.
    void SetRewardId(int id);

    /// Hands the model over. It turns up to 60 degrees either way from where it stands now.
    void SetMode(SceneObject* model);

    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnPointerDown(const PointerEvent& event) override;
    void OnPointerUp(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;

protected:
    void Describe(Fields& fields) override;

private:
    Routine<> TimeHold();

    Handle<SceneObject> mModel;
    int mRewardId = 0;
    bool mIsDisplay = false;
    float mRotateOffset = 0;
    float mDragX = 0;
    Vector2 mClickPos;
    bool mIsDown = false;
    bool mIsHolding = false;
};

} // namespace brigade
