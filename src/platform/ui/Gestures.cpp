/*
 * Tracks the pointers that went down beside the UI and turns their movement into swipe and pinch
 * signals. Update gathers the frame's positions, and Recognize compares them with those last
 * reported. FinishGesture must run before a pointer is added or removed, because the number of
 * pointers decides between swipe and pinch.
 */
#include "platform/ui/Gestures.h"

#include "platform/input/Input.h"
#include "platform/scene/VectorMath.h"
#include "platform/ui/EventSystem.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace brigade
{
namespace
{

constexpr float SwipeThreshold = 10;      ///< pixels; less is a tap
constexpr float PinchPerWheelAxis = 1500; ///< pixels

/// A pointer that went down beside the user interface.
struct ScenePointer
{
    int id;
    Vector2 position;
    Vector2 reported; ///< where it was for the last signal
};

std::vector<ScenePointer> sScenePointers;
bool sIsSwiping = false;

float Between(Vector2 a, Vector2 b)
{
    return std::hypot(a.x - b.x, a.y - b.y);
}

void Recognize()
{
    if (sScenePointers.size() == 1)
    {
        const ScenePointer pointer = sScenePointers.front();
        // The threshold only holds back the start. From x = 0, a move to 6 is silent, one to 12
        // starts the swipe and reports 12, and one to 15 reports 3.
        if (Between(pointer.position, pointer.reported) <= (sIsSwiping ? 0 : SwipeThreshold))
            return;
        sScenePointers.front().reported = pointer.position;
        if (!std::exchange(sIsSwiping, true))
            Gestures::OnSwipeStart.Invoke();
        Gestures::OnSwipe.Invoke(pointer.position - pointer.reported);
    }
    else if (sScenePointers.size() > 1)
    {
        // Only the first two pointers count. If they were 100 pixels apart and are now 130,
        // OnPinch gets 30.
        const float apart = Between(sScenePointers[0].position, sScenePointers[1].position) -
                            Between(sScenePointers[0].reported, sScenePointers[1].reported);
        for (ScenePointer& pointer : sScenePointers)
            pointer.reported = pointer.position;
        if (apart != 0)
            Gestures::OnPinch.Invoke(apart);
    }
}

/// A finger more or less ends the gesture.
void FinishGesture()
{
    // Movement still pending is reported under the old number of pointers. The rest, such as 6
    // pixels below the threshold, is then dropped rather than carried into the next gesture.
    Recognize();
    for (ScenePointer& pointer : sScenePointers)
        pointer.reported = pointer.position;
    if (std::exchange(sIsSwiping, false))
        Gestures::OnSwipeEnd.Invoke();
}

} // namespace

void Gestures::Update()
{
    using enum InputEvent::Kind;
    for (const InputEvent& event : Input::Events())
    {
        const auto known = std::ranges::find(sScenePointers, event.pointerId, &ScenePointer::id);
        const bool isKnown = known != sScenePointers.end();
        if (event.kind == PointerDown && event.button == 0 && !isKnown && !EventSystem::ElementAt(event.position))
        {
            FinishGesture();
            sScenePointers.push_back({event.pointerId, event.position, event.position});
        }
        else if (event.kind == PointerMove && isKnown)
            known->position = event.position;
        else if ((event.kind == PointerUp && event.button == 0 && isKnown) || event.kind == FocusLost)
        {
            FinishGesture();
            std::erase_if(sScenePointers, [&](const ScenePointer& pointer)
                          { return event.kind == FocusLost || pointer.id == event.pointerId; });
        }
    }
    // Moves only store positions, so several in one frame add up to one signal here.
    Recognize();

    // A wheel reading of 0.1 counts as fingers moving 150 pixels apart.
    if (Input::ScrollWheel() != 0 && !EventSystem::IsPointerOverUI())
        OnPinch.Invoke(Input::ScrollWheel() * PinchPerWheelAxis);
}

void Gestures::Reset()
{
    sScenePointers.clear();
    sIsSwiping = false;
}

} // namespace brigade
