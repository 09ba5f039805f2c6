#pragma once

#include "devtools/console/ScrollableDebuggerWindow.h"
#include "platform/scene/Component.h"
#include "screen/DebugWindow.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// The debug console: a button with the frame rate, which opens a window over the game with a tree of sub-windows.
class DebuggerComponent : public Component, public DebugWindow
{
public:
    bool isOpen = false;

    /// Adds a window under names with "/" between, and initialises it.
    void RegisterDebuggerWindow(std::string path, std::unique_ptr<ScrollableDebuggerWindow> window,
                                const std::vector<Component*>& args = {});

    /// Selects the window of that path, or the first below it, and returns it; null when there is none.
    ScrollableDebuggerWindow* SelectDebuggerWindow(std::string_view path);

    /// Of the open console, in points.
    float WindowHeight() const { return mWindowHeight; }

    void OnGUI() override;

protected:
    void Awake() override;
    void Update() override;
    void OnDestroy() override;

private:
    struct Entry
    {
        std::string path; ///< with a "/" after each name
        std::unique_ptr<ScrollableDebuggerWindow> window;
    };

    void DrawIcon();
    void DrawConsole();
    void DrawTabs(const std::string& group);

    std::vector<Entry> mWindows;
    size_t mSelected = 0;
    float mWindowHeight = 560;
};

} // namespace brigade
