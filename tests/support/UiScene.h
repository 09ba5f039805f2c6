#pragma once

#include "platform/device/Device.h"
#include "platform/input/Input.h"
#include "platform/scene/Blueprint.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Gestures.h"
#include "support/Scene.h"

#include <stdexcept>
#include <string>
#include <string_view>

namespace brigade
{

/// An empty scene on a screen of 1280 x 720, with a player's hands.
class UiSceneTest : public SceneTest
{
protected:
    using Kind = InputEvent::Kind;

    UiSceneTest() { Resize(1280, 720); }

    ~UiSceneTest() override
    {
        Device::Current() = mDevice;
        Input::Reset();
        Gestures::Reset();
        EventSystem::Reset();
    }

    static void Resize(int width, int height)
    {
        Device::Current().screenWidth = width;
        Device::Current().screenHeight = height;
    }

    /// Makes a blueprint and lays it out.
    static SceneObject& Show(std::string_view blueprint)
    {
        SceneObject& top = Blueprint::Parse(blueprint)->Instantiate();
        Run();
        return top;
    }

    /// Makes a canvas of the elements, which are separated by commas.
    static SceneObject& ShowOnCanvas(const std::string& elements)
    {
        return Show(R"({"anchor": "fill", "Canvas": {}, "children": [)" + elements + "]}");
    }

    /// A component of the oldest active object of that name.
    template <class T = RectTransform>
    static T& Get(std::string_view name)
    {
        SceneObject* const object = SceneManager::Find(name);
        if (T* const component = object ? object->GetComponent<T>() : nullptr)
            return *component;
        throw std::runtime_error("there is no such component on " + std::string(name));
    }

    /// Where an element is on the screen.
    static UiRect RectOf(std::string_view name)
    {
        const RectTransform& rect = Get(name);
        return Canvas::FrameOf(rect).Bounds(UiRect::Around(rect.pivot, rect.Size()));
    }

    /// One event of a pointer, and a frame.
    static void Point(Kind kind, Vector2 position, int pointerId = MousePointer)
    {
        Input::Post({.kind = kind, .position = position, .pointerId = pointerId});
        Run();
    }

    static void Click(Vector2 position, int pointerId = MousePointer)
    {
        Point(Kind::PointerDown, position, pointerId);
        Point(Kind::PointerUp, position, pointerId);
    }

    static void Click(std::string_view name) { Click(RectOf(name).Center()); }

    /// Lets go after a rest, so that nothing glides on.
    static void Drag(Vector2 from, Vector2 by)
    {
        Point(Kind::PointerDown, from);
        Point(Kind::PointerMove, from + by * 0.5f);
        Point(Kind::PointerMove, from + by);
        Run();
        Point(Kind::PointerUp, from + by);
    }

    static void Type(std::string text)
    {
        Input::Post({.kind = Kind::Text, .text = std::move(text)});
        Run();
    }

    static void Press(Key key, bool withShift = false, bool withControl = false)
    {
        Input::Post({.kind = Kind::KeyDown, .key = key, .withShift = withShift, .withControl = withControl});
        Input::Post({.kind = Kind::KeyUp, .key = key});
        Run();
    }

private:
    Device mDevice = Device::Current();
};

} // namespace brigade
