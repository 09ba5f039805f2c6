/*
 * Turns the input events of a frame into calls on UI components. Update hands the events to Route,
 * which sends keys and text to the focused element and moves the event's Pointer before it
 * presses, releases or turns the wheel. A Pointer remembers what it is on, presses and drags, so a
 * drag stays with the element chosen at the press. FindHandler picks the receivers by walking up
 * from what ElementAt hits, and Deliver reaches their components through ForEachActive.
 */
#include "platform/ui/EventSystem.h"

#include "core/ClassName.h"
#include "core/Console.h"
#include "platform/input/Input.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/FocusHandler.h"
#include "platform/ui/PressFilter.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <utility>

namespace brigade
{
namespace
{

Handle<SceneObject> sFocus;

/// The nearest element, from this one upwards, with an active component that is a Handler and is wanted.
template <class Handler, class Choice>
SceneObject* FindHandler(const SceneObject* element, const Choice& isWanted)
{
    // A null element ends the walk at once, so callers may pass an empty handle's element
    // unchecked.
    for (const Transform* step = element ? &element->GetTransform() : nullptr; step; step = step->Parent())
        for (const auto& component : step->Object().Components())
            if (const auto* const handler = dynamic_cast<const Handler*>(component.get());
                handler && component->IsAlive() && component->IsActiveAndEnabled() && isWanted(*handler))
                return &step->Object();
    return nullptr;
}

template <class Handler>
SceneObject* FindHandler(const SceneObject* element)
{
    return FindHandler<Handler>(element, [](const Handler&) { return true; });
}

} // namespace

/// The mouse or a finger, with the elements that it is on, presses and drags.
class EventSystem::Pointer
{
public:
    explicit Pointer(const InputEvent& first) : mEvent{first.position, {}, first.pointerId} {}

    int Id() const { return mEvent.pointerId; }

    void Move(Vector2 position)
    {
        // The delta is the step since the last event, until the start of a drag replaces it below.
        mEvent.delta = position - std::exchange(mEvent.position, position);
        Hover(ElementAt(position));
        if (!mDragged || mEvent.delta == Vector2{})
            return;

        if (!mEvent.dragging)
        {
            // The first drag covers the whole way from the press, so nothing is lost to the
            // threshold. With a threshold of 5, moving from x = 100 to 103 does nothing; going on
            // to 106 begins the drag with a delta of 6, not 3.
            mEvent.delta = position - mEvent.pressPosition;
            if (std::hypot(mEvent.delta.x, mEvent.delta.y) < static_cast<float>(DragThreshold))
                return;
            mEvent.dragging = true;
            Deliver(mDragged.Get(), &DragHandler::OnBeginDrag, mEvent);
            // The drag takes the press over from another element, such as a button inside a
            // draggable list. Emptying mPressed also keeps Release from clicking that button.
            if (mPressed != mDragged)
                Deliver(std::exchange(mPressed, {}).Get(), &PointerHandler::OnPointerUp, mEvent);
        }
        Deliver(mDragged.Get(), &DragHandler::OnDrag, mEvent);
    }

    /// A second button does nothing while the first is held.
    void Press(int button)
    {
        if (std::exchange(mIsDown, true))
            return;
        mEvent.button = button;
        mEvent.pressPosition = mEvent.position;
        // The focus moves first, so its old owner hears OnFocusLost before OnPointerDown is sent.
        // Without a FocusHandler here, the focus becomes null.
        SetFocus(FindHandler<FocusHandler>(mUnder.Get()));
        mPressed = FindHandler<PointerHandler>(mUnder.Get());
        mDragged = FindHandler<DragHandler>(mUnder.Get());
        Deliver(mPressed.Get(), &PointerHandler::OnPointerDown, mEvent);
        // OnGrab comes with the press itself, before the threshold is passed; if no drag follows,
        // no OnEndDrag does either.
        Deliver(mDragged.Get(), &DragHandler::OnGrab, mEvent);
    }

    void Release(int button)
    {
        if (!mIsDown || button != mEvent.button)
            return;
        // Taking the handle out of mPressed keeps LetGo from sending a second OnPointerUp. The
        // order is up, then click or drop, then the end of the drag; dragging stays set until
        // LetGo clears it.
        const Handle<SceneObject> pressed = std::exchange(mPressed, {});
        const bool isClick = pressed && pressed.Get() == FindHandler<PointerHandler>(mUnder.Get());
        Deliver(pressed.Get(), &PointerHandler::OnPointerUp, mEvent);
        if (isClick)
            Deliver(pressed.Get(), &PointerHandler::OnPointerClick, mEvent);
        else if (mEvent.dragging)
            Deliver(FindHandler<DragHandler>(mUnder.Get()), &DragHandler::OnDrop, mEvent);
        LetGo();
    }

    void TurnWheel(float notches)
    {
        // A copy carries the notches, so later events of this pointer do not repeat them.
        PointerEvent event = mEvent;
        event.wheel = notches;
        Deliver(FindHandler<WheelHandler>(mUnder.Get()), &WheelHandler::OnWheel, event);
    }

    /// Ends whatever it does, without a click.
    void Leave()
    {
        LetGo();
        Hover(nullptr);
    }

private:
    // Works in any state: an empty mPressed delivers nothing, and OnEndDrag is sent only if a drag
    // had begun. The handles are emptied before the calls, so each is told once.
    void LetGo()
    {
        mIsDown = false;
        Deliver(std::exchange(mPressed, {}).Get(), &PointerHandler::OnPointerUp, mEvent);
        if (const Handle<SceneObject> dragged = std::exchange(mDragged, {}); mEvent.dragging)
            Deliver(dragged.Get(), &DragHandler::OnEndDrag, mEvent);
        mEvent.dragging = false;
    }

    void Hover(SceneObject* element)
    {
        // Two nulls are not enough to stop here: while mEntered still lists elements, they have
        // yet to hear OnPointerExit.
        if (element == mUnder.Get() && (element || mEntered.empty()))
            return;
        mUnder = element;
        const std::vector<Handle<SceneObject>> before = std::exchange(mEntered, {});
        for (const Transform* step = element ? &element->GetTransform() : nullptr; step; step = step->Parent())
            mEntered.push_back(step->Object());

        // Only the difference between the two chains is told, exits first. Going from one child to
        // its sibling, their common parent hears neither exit nor enter.
        for (const Handle<SceneObject>& left : before)
            if (std::ranges::find(mEntered, left) == mEntered.end())
                Deliver(left.Get(), &PointerHandler::OnPointerExit, mEvent);
        for (const Handle<SceneObject>& entered : mEntered)
            if (std::ranges::find(before, entered) == before.end())
                Deliver(entered.Get(), &PointerHandler::OnPointerEnter, mEvent);
    }

    PointerEvent mEvent;
    bool mIsDown = false;
    Handle<SceneObject> mUnder, mPressed, mDragged;
    std::vector<Handle<SceneObject>> mEntered; ///< mUnder and all above it
};

SceneObject* EventSystem::ElementAt(Vector2 screenPoint)
{
    // One filter that refuses the point, on the graphic or anywhere above it, is enough to pass
    // the graphic over; the search then goes on behind it. Items come back to front, hence the
    // reverse loop.
    const auto letsThrough = [&](const PressFilter& filter) { return !filter.CatchesPress(screenPoint); };
    const std::span<const Canvas::Item> items = Canvas::Collect();
    for (auto item = items.rbegin(); item != items.rend(); ++item)
    {
        const Placement& placement = item->placement;
        if (item->catchesPresses && item->graphic->raycastTarget && placement.clip.Contains(screenPoint) &&
            placement.rect.Contains(placement.frame.ToLocal(screenPoint)) &&
            !FindHandler<PressFilter>(&item->graphic->Object(), letsThrough))
            return &item->graphic->Object();
    }
    return nullptr;
}

bool EventSystem::IsPointerOverUI()
{
    return ElementAt(Input::MousePosition()) != nullptr;
}

bool EventSystem::IsPointerOverUI(int pointerId)
{
    for (const Touch& touch : Input::Touches())
        if (touch.fingerId == pointerId)
            return ElementAt(touch.position) != nullptr;
    return pointerId == MousePointer && IsPointerOverUI();
}

void EventSystem::SetFocus(SceneObject* element)
{
    // The new focus is stored before the old one is told, so a SetFocus call from within
    // OnFocusLost is not overwritten.
    if (element != sFocus.Get())
        Deliver(std::exchange(sFocus, element).Get(), &FocusHandler::OnFocusLost);
}

bool EventSystem::IsTyping()
{
    return FindHandler<FocusHandler>(sFocus.Get(), [](const FocusHandler& handler) { return handler.IsTyping(); });
}

void EventSystem::ForEachActive(SceneObject* element, FunctionRef<void(Component&)> call)
{
    // By index, since a callback may add components.
    for (std::size_t i = 0; element && i < element->Components().size(); ++i)
        try
        {
            // Checked at each component's turn, so one that an earlier callback disabled is
            // skipped.
            if (Component& component = *element->Components()[i]; component.IsAlive() && component.IsActiveAndEnabled())
                call(component);
        }
        catch (const std::exception& error)
        {
            Console::Write(LogLevel::Error, FailureLine("A control of " + element->Name(), error));
        }
}

std::vector<EventSystem::Pointer>& EventSystem::Pointers()
{
    static std::vector<Pointer> pointers;
    return pointers;
}

void EventSystem::Update()
{
    const auto leaveAll = []
    {
        // The list is emptied before anyone is told, so callbacks cannot disturb the loop.
        for (Pointer& pointer : std::exchange(Pointers(), {}))
            pointer.Leave();
    };
    // Enabled is read anew for each event: a callback that turns it off stops the rest of the
    // frame's input. Losing the window's focus is handled either way.
    for (const InputEvent& event : Input::Events())
        if (event.kind == InputEvent::Kind::FocusLost)
            leaveAll();
        else if (Enabled)
            Route(event);
    if (!Enabled)
        leaveAll();
}

void EventSystem::Route(const InputEvent& event)
{
    using enum InputEvent::Kind;
    if (event.kind == KeyDown || event.kind == Text)
        return Deliver(sFocus.Get(), &FocusHandler::OnKey, event);
    if (event.kind == KeyUp)
        return;

    auto pointer = std::ranges::find(Pointers(), event.pointerId, &Pointer::Id);
    if (pointer == Pointers().end())
        pointer = Pointers().emplace(pointer, event);
    // Moving first brings mUnder up to date, so a press, release or wheel turn acts on what is
    // under the pointer now, even for a finger just created.
    pointer->Move(event.kind == Wheel ? Input::MousePosition() : event.position);
    if (event.kind == Wheel)
        pointer->TurnWheel(event.wheel);
    else if (event.kind == PointerDown)
        pointer->Press(event.button);
    else if (event.kind == PointerUp)
    {
        pointer->Release(event.button);
        if (event.pointerId != MousePointer)
        {
            // A lifted finger is nowhere, so its hover ends and it is forgotten. The mouse stays
            // and goes on hovering.
            pointer->Leave();
            Pointers().erase(pointer);
        }
    }
}

void EventSystem::Reset()
{
    Pointers().clear();
    sFocus = nullptr;
    Enabled = true;
    DragThreshold = DefaultDragThreshold;
}

} // namespace brigade
