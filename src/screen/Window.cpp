#include "screen/Window.h"

#include "core/Console.h"
#include "platform/device/Device.h"
#include "screen/Gl.h"
#include "screen/IgnoredXErrors.h"

#include <GLES2/gl2ext.h>
#include <SDL.h>

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <dlfcn.h>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <malloc.h>
#include <pthread.h>
#include <thread>
#include <unistd.h>

#ifdef __GLIBC__
/// Destroys a mutex once no other thread holds it, but waits no longer than about a second.
///
/// Mesa's software renderer frees a fence as soon as it reads that the last of its threads is done, without locking the
/// fence's mutex. That thread may not have unlocked it yet, and then does so in freed memory: a rare crash anywhere in
/// the program. The driver is loaded late and finds this function before the C library's, since the program exports it.
///
/// It serves every other library of the process, too. What comes of destroying a locked mutex is undefined, so none
/// should do it. One that does loses that second, unless the calling thread itself holds the mutex.
extern "C" int pthread_mutex_destroy(pthread_mutex_t* mutex) noexcept
{
    static const auto destroy = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_NEXT, "pthread_mutex_destroy"));

    const auto isHeldByAnother = [mutex]
    {
        const int result = pthread_mutex_trylock(mutex);
        if (result == 0 || result == EOWNERDEAD)
            pthread_mutex_unlock(mutex);
        return result == EBUSY && mutex->__data.__owner != gettid();
    };
    for (int attempts = 1000; attempts > 0 && isHeldByAnother(); --attempts)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return destroy(mutex);
}
#endif

namespace brigade
{

namespace
{

bool StartVideo(const char* driver)
{
    SDL_SetHint(SDL_HINT_VIDEODRIVER, driver);
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

/// Mesa maps the index of its shader cache into memory, a file with holes: once the disk has no room for one of them,
/// writing there ends the program. This fills the holes; false when the rest of the disk is better left to the player's
/// files.
bool FillShaderCacheIndex()
{
    constexpr std::uintmax_t Rest = 16 << 20;

    std::ifstream mappings("/proc/self/maps");
    for (std::string line; std::getline(mappings, line);)
    {
        if (line.find("/mesa_shader_cache") == std::string::npos || !line.ends_with("/index"))
            continue;
        const std::string path = line.substr(line.find('/'));
        std::error_code unknown;
        if (std::filesystem::space(path, unknown).available < Rest)
            return false;
        const int file = open(path.c_str(), O_RDWR | O_CLOEXEC);
        const int error = posix_fallocate(file, 0, static_cast<off_t>(std::filesystem::file_size(path, unknown)));
        close(file);
        if (error)
            return false;
    }
    return true;
}

/// The size that is asked for, or what of it a smaller display has room for, in the same proportions.
SDL_Point FittingSize(const Window::Options& options)
{
    constexpr int TitleBar = 40; // its height is only known once there is a window

    SDL_Rect room;
    if (Window::IsOffscreen() || SDL_GetDisplayUsableBounds(0, &room) != 0)
        return {options.width, options.height};
    const double scale = std::min(
        {1.0, static_cast<double>(room.w) / options.width, static_cast<double>(room.h - TitleBar) / options.height});
    return {static_cast<int>(options.width * scale), static_cast<int>(options.height * scale)};
}

/// A software rasteriser allocates large buffers in each frame: as new mappings their pages would cost more than what
/// is drawn into them.
void KeepFreedMemory()
{
#ifdef __GLIBC__
    constexpr int LargestBuffer = 32 << 20, MostKept = 256 << 20;
    mallopt(M_MMAP_THRESHOLD, LargestBuffer);
    mallopt(M_TRIM_THRESHOLD, MostKept);
#endif
}

std::string GlText(GLenum name)
{
    const auto* const text = reinterpret_cast<const char*>(glGetString(name));
    return text ? text : "";
}

} // namespace

std::unique_ptr<Window> Window::Open(const Options& options)
{
    std::unique_ptr<Window> window(new Window);
    const auto reopenWith = [&](const char* setting)
    {
        setenv(setting, "true", true);
        window.reset(new Window);
        return window->Create(options);
    };

    // The graphics card may be too old, or that of a virtual machine: Mesa can draw on the processor instead.
    bool isOpen = window->Create(options) || reopenWith("LIBGL_ALWAYS_SOFTWARE");
    if (isOpen && !FillShaderCacheIndex())
        isOpen = reopenWith("MESA_SHADER_CACHE_DISABLE");
    if (!isOpen)
    {
        Console::Write(LogLevel::Error, std::string("There is no usable OpenGL ES 3.0: ") + SDL_GetError());
        return nullptr;
    }
    window->Measure();
    window->DescribeGraphics();
    return window;
}

bool Window::Create(const Options& options)
{
    SDL_SetHint(SDL_HINT_APP_NAME, options.title.c_str());
    // Ctrl+C becomes an event for a window to close by, which a program without one may never poll.
    if (options.isOffscreen)
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    mHasVideo = (!options.isOffscreen && StartVideo(nullptr)) || StartVideo("offscreen");
    if (!mHasVideo)
        return false;

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    for (const SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE, SDL_GL_STENCIL_SIZE})
        SDL_GL_SetAttribute(channel, 8);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);

    const SDL_Point size = FittingSize(options);
    const IgnoredXErrors untilThereIsAContext;
    mWindow = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.x, size.y,
                               SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    mContext = mWindow ? SDL_GL_CreateContext(mWindow) : nullptr;
    if (!mContext)
        return false;
    SDL_GL_SetSwapInterval(1);

    // Some drivers give a window that would encode our colours as sRGB once more.
    if (SDL_GL_ExtensionSupported("GL_EXT_sRGB_write_control"))
        glDisable(GL_FRAMEBUFFER_SRGB_EXT);
    return true;
}

Window::~Window()
{
    if (mContext)
    {
        SDL_GL_DeleteContext(mContext);
        Device::Current().screenWidth = Device::Current().screenHeight = 0;
        Device::Current().hasSoftwareGraphics = false;
    }
    if (mWindow)
        SDL_DestroyWindow(mWindow);
    if (mHasVideo)
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Window::DescribeGraphics()
{
    Device& device = Device::Current();
    device.graphicsName = GlText(GL_RENDERER);
    device.graphicsVendor = GlText(GL_VENDOR);
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &device.maxTextureSize);
    device.graphicsVersion = GlText(GL_VERSION);
    device.graphicsShaderLevel = 35;
    SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(mWindow), &device.screenDpi, nullptr, nullptr);

    for (const char* const name : {"llvmpipe", "softpipe", "SwiftShader"})
        device.hasSoftwareGraphics |= device.graphicsName.find(name) != std::string::npos;
    if (device.hasSoftwareGraphics)
        KeepFreedMemory();
}

void Window::Measure()
{
    SDL_GL_GetDrawableSize(mWindow, &mWidth, &mHeight);
    Device::Current().screenWidth = mWidth = std::max(mWidth, 1);
    Device::Current().screenHeight = mHeight = std::max(mHeight, 1);
}

bool Window::IsOffscreen()
{
    const char* const driver = SDL_GetCurrentVideoDriver();
    return !driver || std::string_view(driver) == "offscreen";
}

void Window::Present()
{
    SDL_GL_SwapWindow(mWindow);
}

} // namespace brigade
