#pragma once

#include <memory>
#include <string>

struct SDL_Window;

namespace brigade
{

/// SDL's window with an OpenGL ES 3.0 context, which is current from the start. Without a display it is offscreen.
class Window
{
public:
    struct Options
    {
        std::string title = "Brigade";
        int width = 1280;
        int height = 720;
        bool isOffscreen = false; ///< also where there is a display
    };

    /// Null, with one line in the log, when there is no usable OpenGL.
    static std::unique_ptr<Window> Open(const Options& options);

    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    SDL_Window* Native() const { return mWindow; }

    // In pixels, as of the last Measure.
    int Width() const { return mWidth; }
    int Height() const { return mHeight; }

    /// Reads its size anew, and tells the Device.
    void Measure();

    /// Whether nobody sees it: as was asked for, or for want of a display.
    static bool IsOffscreen();

    /// Shows what was drawn.
    void Present();

private:
    Window() = default;

    bool Create(const Options& options);
    void DescribeGraphics();

    bool mHasVideo = false;
    SDL_Window* mWindow = nullptr;
    void* mContext = nullptr;
    int mWidth = 1;
    int mHeight = 1;
};

} // namespace brigade
