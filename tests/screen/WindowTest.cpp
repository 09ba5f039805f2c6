/*
 * Checks an opened window where the first OpenGL context is refused, what a clear stores in an
 * sRGB texture, and what destroying a mutex does while another thread holds it. The first case
 * replaces SDL_GL_CreateContext for the whole program, steered by a flag that works once.
 */
#include "support/ScreenTest.h"

#include <SDL_video.h>
#include <dlfcn.h>
#include <pthread.h>

#include <array>
#include <cstdlib>
#include <latch>
#include <thread>
#include <utility>

static bool refusesNextContext = false;

/// Stands before SDL's own, as a graphics card that is too old.
extern "C" SDL_GLContext SDL_GL_CreateContext(SDL_Window* window)
{
    // RTLD_NEXT skips this definition and finds SDL's; a plain call by name would end up here
    // again.
    static const auto create =
        reinterpret_cast<decltype(&SDL_GL_CreateContext)>(dlsym(RTLD_NEXT, "SDL_GL_CreateContext"));
    // Reading the flag also clears it, so one creation fails and the next attempt reaches SDL.
    return std::exchange(refusesNextContext, false) ? nullptr : create(window);
}

namespace brigade
{
namespace
{

class OpenWindow : public ScreenTest
{
};

TEST_F(OpenWindow, IsDrawnByTheProcessorWhereTheGraphicsCardCannot)
{
    screen.reset();
    refusesNextContext = true;
    screen = Screen::Open({"Test", 32, 32, true});
    EXPECT_TRUE(screen);
    EXPECT_STREQ(std::getenv("LIBGL_ALWAYS_SOFTWARE"), "true");
    // The variable belongs to the process and would otherwise stay set for later tests.
    unsetenv("LIBGL_ALWAYS_SOFTWARE");
}

TEST_F(OpenWindow, StoresColoursAsTheyAreWhereTheDriverOffersToEncodeThem)
{
    if (!SDL_GL_ExtensionSupported("GL_EXT_sRGB_write_control"))
        GTEST_SKIP() << "this one always encodes";
    GlTexture texture;
    glBindTexture(GL_TEXTURE_2D, texture.Name());
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_SRGB8_ALPHA8, 1, 1);
    GlFramebuffer target;
    glBindFramebuffer(GL_FRAMEBUFFER, target.Name());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.Name(), 0);

    // A middle gray shows an encoding: 128 taken as linear would be stored as about 188.
    constexpr std::array<GLubyte, 4> Gray{128, 128, 128, 255};
    glClearColor(Gray[0] / 255.0f, Gray[1] / 255.0f, Gray[2] / 255.0f, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    std::array<GLubyte, 4> pixel{};
    glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel.data());
    EXPECT_EQ(pixel, Gray);
}

TEST(Window, MakesTheGraphicsDriverWaitForAMutexThatItDestroys)
{
    // What a library finds that is loaded late.
    const auto destroy = reinterpret_cast<int (*)(pthread_mutex_t*)>(dlsym(RTLD_DEFAULT, "pthread_mutex_destroy"));

    pthread_mutex_t mutex = PTHREAD_MUTEX_INITIALIZER;
    std::latch isHeld(1);
    const std::jthread holder(
        [&]
        {
            pthread_mutex_lock(&mutex);
            isHeld.count_down();
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
            pthread_mutex_unlock(&mutex);
        });
    isHeld.wait();
    // The latch ensures that the mutex is held by now; glibc's own function would answer EBUSY, so
    // 0 means that the call waited for the unlock.
    EXPECT_EQ(destroy(&mutex), 0);
}

} // namespace
} // namespace brigade
