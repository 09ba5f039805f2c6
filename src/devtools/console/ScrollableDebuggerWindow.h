#pragma once

#include <span>

namespace brigade
{

class Component;

/// Base of the debug console's windows.
class ScrollableDebuggerWindow
{
public:
    virtual ~ScrollableDebuggerWindow() = default;

    /// When it is registered, and when the console ends.
    virtual void Initialize(std::span<Component* const> /*args*/) {}
    virtual void Shutdown() {}

    /// When it becomes the selected window, and when another does.
    virtual void OnEnter() {}
    virtual void OnLeave() {}

    /// Every frame in which it shows.
    virtual void OnUpdate(float /*elapseSeconds*/, float /*realElapseSeconds*/) {}

    /// Draws it in a scroll area.
    void OnDraw();

protected:
    virtual void OnDrawScrollableWindow() = 0;

    static void Heading(const char* text);
    static void Space();
};

} // namespace brigade
