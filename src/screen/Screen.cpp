/*
 * Runs the frames of the window: SDL events go to the debug GUI and then to the game's input, the
 * passes draw, and the window presents the result. Draw and Capture share DrawFrame, but only Draw
 * measures and presents. With software graphics the measured time goes to mGovernor, whose level,
 * held within the player's setting, decides how the next scene is drawn.
 */
#include "screen/Screen.h"

#include "core/Clock.h"
#include "platform/device/Application.h"
#include "platform/device/Device.h"
#include "platform/input/Lifecycle.h"
#include "platform/render/RenderPipeline.h"
#include "platform/ui/EventSystem.h"
#include "screen/DebugGui.h"
#include "screen/DebugWindow.h"
#include "screen/InputEvents.h"
#include "screen/SceneRenderer.h"

#include <SDL.h>

#include <algorithm>
#include <chrono>

namespace brigade
{

namespace
{

/// The best of QualityGovernor::Levels that the player's setting allows.
int BestQualityLevel()
{
    constexpr int FullLook = 2;
    // Index 0 is the best look, so the setting is turned round: 2 or more gives 0, 1 gives 1, and
    // 0 or less gives 2.
    return std::clamp(FullLook - Application::qualityLevel, 0, FullLook);
}

/// A game that is played keeps the screen from locking, and the machine from sleeping.
void KeepAwake()
{
    const bool isPlayed = !Lifecycle::IsPaused && Clock::TimeScale() > 0;
    (Application::neverSleeps && isPlayed ? SDL_DisableScreenSaver : SDL_EnableScreenSaver)();
}

} // namespace

/// Everything that holds objects of the window's context.
struct Screen::Passes
{
    // The scene renderer is built with a reference to the textures, so they come first and are
    // destroyed last.
    TextureCache textures;
    SceneRenderer scene{textures};
    std::optional<DebugGui> debugGui; ///< only while there are debug windows: its font is large
};

std::unique_ptr<Screen> Screen::Open(const Window::Options& options)
{
    auto window = Window::Open(options);
    return std::unique_ptr<Screen>(window ? new Screen(std::move(window)) : nullptr);
}

// The window is the first member, so its context exists before the passes are made and outlives
// them.
Screen::Screen(std::unique_ptr<Window> window)
    : mWindow(std::move(window)), mInput(std::make_unique<InputEvents>(*mWindow)), mPasses(std::make_unique<Passes>()),
      mGovernor(Device::Current().hasSoftwareGraphics)
{
}

Screen::~Screen() = default;

bool Screen::PollEvents()
{
    bool staysOpen = true;
    for (SDL_Event event; SDL_PollEvent(&event);)
    {
        if (event.type == SDL_WINDOWEVENT)
            mWindow->Measure();
        if (mPasses->debugGui && mPasses->debugGui->Handle(event))
            continue;
        mInput->Handle(event);
        // Once false it stays false, while the loop still empties the queue.
        staysOpen = staysOpen && event.type != SDL_QUIT;
    }
    mInput->CheckFocus();
    KeepAwake();
    mInput->SetTyping(EventSystem::IsTyping() || (mPasses->debugGui && mPasses->debugGui->IsTyping()));
    return staysOpen;
}

void Screen::Draw()
{
    const auto start = std::chrono::steady_clock::now();
    DrawFrame();
    if (Device::Current().hasSoftwareGraphics)
    {
        // OpenGL may only queue its commands; waiting for them makes the time cover the drawing
        // itself. Presenting is left out of it.
        glFinish();
        const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
        mGovernor.Report(seconds.count(), BestQualityLevel());
    }
    mWindow->Present();
}

Texture Screen::Capture()
{
    DrawFrame();
    Texture picture(mWindow->Width(), mWindow->Height());
    mPasses->scene.ReadPixels(nullptr, picture);
    return picture;
}

void Screen::DrawFrame()
{
    gDrawCalls = 0;
    const int width = mWindow->Width();
    const int height = mWindow->Height();
    mPasses->scene.Resize(width, height);
    if (RenderPipeline::IsPlugged())
        RenderPipeline::Instance().Render();
    else
    {
        mPasses->scene.DrawScene(QualityGovernor::Levels[QualityLevel()]);
        mPasses->scene.DrawOverlays();
    }

    // Without debug windows the frame ends here, and the GUI is freed with its font.
    if (DebugWindow::All().empty())
        return mPasses->debugGui.reset();
    if (!mPasses->debugGui)
        mPasses->debugGui.emplace(*mWindow, mPasses->textures);
    mPasses->debugGui->Draw();
}

int Screen::QualityLevel() const
{
    // The greater index is the plainer look, so a level fixed at 0 still gives 1 when the player's
    // setting allows only 1.
    return std::max(mFixedQuality.value_or(mGovernor.Level()), BestQualityLevel());
}

void Screen::FixQualityLevel(int level)
{
    mFixedQuality = std::clamp<int>(level, 0, QualityGovernor::Levels.size() - 1);
}

void Screen::RestartQuality()
{
    mGovernor = QualityGovernor(Device::Current().hasSoftwareGraphics);
}

int Screen::DrawCalls() const
{
    return gDrawCalls;
}

} // namespace brigade
