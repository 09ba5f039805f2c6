#pragma once

#include "platform/render/Texture.h"
#include "screen/QualityGovernor.h"
#include "screen/Window.h"

#include <memory>
#include <optional>

namespace brigade
{

class InputEvents;

/// Shows what the scene holds. A frame of the client is PollEvents, FrameLoop::Run, Draw.
class Screen
{
public:
    /// With which a program ends when Open fails.
    static constexpr int NoGraphicsExitCode = 3;

    /// Null, with one line in the log, when there is no usable OpenGL.
    static std::unique_ptr<Screen> Open(const Window::Options& options = {});

    ~Screen();

    /// Takes what has happened to the window since the last call. False when it is to be closed.
    bool PollEvents();

    /// Draws a frame and shows it.
    void Draw();

    /// Draws a frame and returns it.
    Texture Capture();

    /// An index of QualityGovernor::Levels. Unless it is fixed, it follows the speed of a software rasteriser. It is
    /// never better than the player's setting.
    int QualityLevel() const;
    void FixQualityLevel(int level);

    /// Has the quality begin anew, since what is shown next has other costs.
    void RestartQuality();

    /// Of the last frame.
    int DrawCalls() const;

private:
    struct Passes;

    explicit Screen(std::unique_ptr<Window> window);

    void DrawFrame();

    std::unique_ptr<Window> mWindow;
    std::unique_ptr<InputEvents> mInput;
    std::unique_ptr<Passes> mPasses;
    QualityGovernor mGovernor;
    std::optional<int> mFixedQuality;
};

} // namespace brigade
