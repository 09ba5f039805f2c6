/*
 * Turns queued input events into a state that stays fixed for a frame. Post only queues;
 * BeginFrame clears what belonged to the last frame, then applies events in order until one has to
 * wait for the next frame. The first finger also drives the mouse position and buttons, so code
 * that reads the mouse works with touch too. All of it lives in one shared sInput, without any
 * locking.
 */
#include "platform/input/Input.h"

#include "platform/scene/VectorMath.h"

#include <algorithm>
#include <bitset>
#include <utility>
#include <vector>

namespace brigade
{
namespace
{

/// The keys of the keyboard, or the buttons of the mouse.
struct Switches
{
    using Bits = std::bitset<static_cast<std::size_t>(Key::Count)>;

    // held lasts across frames, while pressed and released are cleared at each one. A key that
    // goes down and up within one frame is in both of these, though no longer held.
    Bits held, pressed, released;

    static bool Has(const Bits& bits, int index)
    {
        return index >= 0 && std::cmp_less(index, bits.size()) && bits[index];
    }

    void Set(int index, bool isDown)
    {
        // A repeated KeyDown finds the key already held and stops here, so it does not count as
        // pressed again.
        if (index < 0 || std::cmp_greater_equal(index, held.size()) || held[index] == isDown)
            return;
        held[index] = isDown;
        (isDown ? pressed : released)[index] = true;
    }

    void ReleaseAll() { released |= std::exchange(held, {}); }
    void BeginFrame() { pressed = released = {}; }
};

struct InputState
{
    Switches keys, buttons;
    Vector2 mousePosition;
    float wheel = 0;
    std::vector<Touch> touches;
    std::vector<InputEvent> queued, events;
} sInput;

// The pointer leads into the vector, so it must not be kept once touches are added or erased.
Touch* FindTouch(int fingerId)
{
    const auto found = std::ranges::find(sInput.touches, fingerId, &Touch::fingerId);
    return found == sInput.touches.end() ? nullptr : &*found;
}

/// A touch shows one phase a frame, so the end of a tap that began in this frame waits, and so does the next tap.
bool MustWait(const InputEvent& event)
{
    // When a finger's down, up and down arrive together, the first frame shows Began, the second
    // Ended, and the third Began again.
    const Touch* const touch = FindTouch(event.pointerId);
    return touch && ((event.kind == InputEvent::Kind::PointerUp && touch->phase == TouchPhase::Began) ||
                     (event.kind == InputEvent::Kind::PointerDown && !touch->IsDown()));
}

/// True when the event is one of the first finger.
bool ApplyToTouch(const InputEvent& event)
{
    Touch* touch = FindTouch(event.pointerId);
    if (!touch && event.kind == InputEvent::Kind::PointerDown)
        touch = &sInput.touches.emplace_back(Touch{event.pointerId, event.position, {}, TouchPhase::Began});
    if (!touch)
        return false;

    // The steps of one frame add up: moves from 10 to 14 and then to 17 give a delta of 4, then 7.
    touch->deltaPosition = touch->deltaPosition + event.position - touch->position;
    touch->position = event.position;
    if (event.kind == InputEvent::Kind::PointerUp)
        touch->phase = TouchPhase::Ended;
    else if (touch->phase == TouchPhase::Stationary && touch->deltaPosition != Vector2{})
        touch->phase = TouchPhase::Moved;
    // A touch that has ended stays in front until the next frame, so a second finger does not take
    // over the mouse before then.
    return touch == &sInput.touches.front();
}

void Apply(const InputEvent& event)
{
    using enum InputEvent::Kind;
    switch (event.kind)
    {
    case KeyDown:
    case KeyUp:
        sInput.keys.Set(static_cast<int>(event.key), event.kind == KeyDown);
        break;
    case PointerDown:
    case PointerMove:
    case PointerUp:
        if (event.pointerId != MousePointer && !ApplyToTouch(event))
            break;
        sInput.mousePosition = event.position;
        if (event.kind != PointerMove)
            sInput.buttons.Set(event.button, event.kind == PointerDown);
        break;
    case Wheel:
        sInput.wheel += event.wheel;
        break;
    case FocusLost:
        sInput.keys.ReleaseAll();
        sInput.buttons.ReleaseAll();
        // Canceled touches stay listed for this frame, and the next BeginFrame removes them.
        for (Touch& touch : sInput.touches)
            touch.phase = TouchPhase::Canceled;
        break;
    case Text:
        break;
    }
}

} // namespace

bool Input::GetKey(Key key)
{
    return Switches::Has(sInput.keys.held, static_cast<int>(key));
}

bool Input::GetKeyDown(Key key)
{
    return Switches::Has(sInput.keys.pressed, static_cast<int>(key));
}

bool Input::GetKeyUp(Key key)
{
    return Switches::Has(sInput.keys.released, static_cast<int>(key));
}

bool Input::GetMouseButton(int button)
{
    return Switches::Has(sInput.buttons.held, button);
}

bool Input::GetMouseButtonDown(int button)
{
    return Switches::Has(sInput.buttons.pressed, button);
}

bool Input::GetMouseButtonUp(int button)
{
    return Switches::Has(sInput.buttons.released, button);
}

Vector2 Input::MousePosition()
{
    return sInput.mousePosition;
}

float Input::ScrollWheel()
{
    // Three notches in one frame give 0.3.
    return sInput.wheel / 10;
}

std::span<const Touch> Input::Touches()
{
    return sInput.touches;
}

std::span<const InputEvent> Input::Events()
{
    // The span looks into a vector that BeginFrame refills, so it must not be kept beyond the
    // frame.
    return sInput.events;
}

void Input::Post(InputEvent event)
{
    sInput.queued.push_back(std::move(event));
}

void Input::BeginFrame()
{
    sInput.keys.BeginFrame();
    sInput.buttons.BeginFrame();
    sInput.wheel = 0;
    sInput.events.clear();
    // Ended touches go before any event is applied; otherwise MustWait would still find them and
    // hold back the finger's next tap.
    std::erase_if(sInput.touches, [](const Touch& touch) { return !touch.IsDown(); });
    for (Touch& touch : sInput.touches)
        touch = {touch.fingerId, touch.position, {}, TouchPhase::Stationary};

    auto next = sInput.queued.begin();
    // The first event that must wait also holds back everything behind it, which keeps the order
    // across all devices and fingers.
    for (; next != sInput.queued.end() && !MustWait(*next); ++next)
        Apply(sInput.events.emplace_back(std::move(*next)));
    sInput.queued.erase(sInput.queued.begin(), next);

    // The first finger may have left together with one that took its place.
    if (!sInput.touches.empty() && std::ranges::none_of(sInput.touches, &Touch::IsDown))
        sInput.buttons.Set(0, false);
}

void Input::Reset()
{
    // The queue goes too, and no key or button shows up as released.
    sInput = {};
}

} // namespace brigade
