/*
 * Checks how the program ends when a picture fails, when it lacks a display or when its arguments
 * are wrong, and how often its loop draws. Two tests run the game's loop offscreen in a child
 * process, with a plugged device that steers it, and read the result from the exit code. The
 * pacing test drives FramePacer with a made-up clock and so waits for nothing. Others start the
 * built program through Complain, which returns what it wrote to its error output, and the last
 * one searches the package's files.
 */
#include "app/FramePacer.h"
#include "app/GameLoop.h"
#include "platform/device/AndroidHost.h"
#include "platform/device/Application.h"
#include "platform/device/Device.h"
#include "platform/input/Lifecycle.h"
#include "platform/render/RenderPipeline.h"
#include "platform/scene/SceneObject.h"
#include "screen/Screen.h"
#include "support/Plugged.h"
#include "support/SavedValue.h"
#include "support/TemporaryFolder.h"

#include <sys/stat.h>

#include <cstdio>
#include <cstdlib>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <stdexcept>

namespace brigade
{
namespace
{

using testing::HasSubstr;
using testing::Not;

/// A device whose pictures fail once the platform's SDK has started, which prints the exceptions that it is to record.
struct FailingDevice : Plugged<AndroidHost, RenderPipeline>
{
    struct Sdk : AndroidObject
    {
        Value Invoke(std::string_view method, const std::vector<Value>& arguments) override
        {
            // The |= keeps the flag once it is set; a plain assignment would clear it at the next
            // call of another method.
            isStarted |= method == "initNativeSDK";
            if (method == "recordException")
                std::fprintf(stderr, "recorded: %s, %s\n", std::get<std::string>(arguments[0]).c_str(),
                             std::get<std::string>(arguments[1]).c_str());
            return {};
        }

        bool isStarted = false;
    };

    // Hands out the same object whatever class is asked for, so that Render sees the flag that the
    // starting call has set.
    AndroidObject::Pointer NewObject(std::string_view) override { return sdk; }

    void Render() override
    {
        if (sdk->isStarted)
            throw std::runtime_error("out of memory");
    }

    const std::shared_ptr<Sdk> sdk = std::make_shared<Sdk>();
};

int PlayUntilAPictureFails()
{
    const TemporaryFolder data;
    Files::SetFolders(data.Path(), BRIGADE_PACKAGE);
    const FailingDevice device;
    return GameLoop::Run(*Screen::Open({.isOffscreen = true}));
}

TEST(Program, ReportsAnExceptionThatEndsTheGame)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // in a process of its own
    // EXPECT_EXIT matches the child's error output, which is why the Sdk prints there. _Exit
    // passes on the loop's result without running static destructors first.
    EXPECT_EXIT(std::_Exit(PlayUntilAPictureFails()), testing::ExitedWithCode(1),
                "recorded: runtime_error, The game failed: out of memory\n");
}

/// Pauses the client at its first picture, and ends it a few frames later.
struct PausingDevice : Plugged<RenderPipeline>
{
    struct LastFrames : Component
    {
        // Counts down 4, 3, 2, 1, 0, so the fifth Update asks the loop to quit.
        int left = 5;
        void Update() override { Lifecycle::IsQuitting = --left == 0; }
    };

    void Render() override
    {
        if (++pictures > 1)
            return;
        SceneObject& object = SceneObject::Create("LastFrames");
        object.KeepAcrossScenes();
        object.AddComponent<LastFrames>();
        // Frames must go on during the pause, or LastFrames would not count down and the loop
        // would not end.
        Application::runsInBackground = true;
        Lifecycle::SetPaused(true);
    }

    int pictures = 0;
};

int CountPicturesUntilAPauseEnds()
{
    const TemporaryFolder data;
    Files::SetFolders(data.Path(), BRIGADE_PACKAGE);
    const PausingDevice device;
    GameLoop::Run(*Screen::Open({.isOffscreen = true}));
    return device.pictures;
}

TEST(Program, DrawsNothingWhileItIsPaused)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // The exit code carries the number of pictures. The 1 is the picture that paused the client;
    // one drawn in the frames after it would make it 2.
    EXPECT_EXIT(std::_Exit(CountPicturesUntilAPauseEnds()), testing::ExitedWithCode(1), "");
}

/// How many frames and pictures the game's loop makes in a second, when a frame takes one millisecond and a picture
/// five, but perhaps the first.
std::pair<int, int> CountInASecond(bool hasWork, int firstPictureMs = 5)
{
    using std::chrono::milliseconds;
    int frames = 0, pictures = 0;
    const FramePacer::Clock::time_point begin{};
    FramePacer pacer(begin);
    for (auto now = begin; now < begin + std::chrono::seconds(1);)
    {
        const auto start = now;
        now += milliseconds(1);
        ++frames;
        if (pacer.IsPictureDue(now, hasWork))
        {
            now += milliseconds(pictures++ == 0 ? firstPictureMs : 5);
            // The pacer answers with a moment, not a duration. The max skips the wait when that
            // moment has passed, so the clock does not run backwards.
            now = std::max(now, pacer.AfterPicture(now, hasWork));
        }
        else
            now = std::max(now, pacer.AfterFrame(start));
    }
    return {frames, pictures};
}

TEST(Program, SleepsBetweenPicturesUnlessWorkIsPending)
{
    const SavedValue rate(Application::targetFrameRate);
    const SavedValue device(Device::Current());
    Application::targetFrameRate = 60;
    Device::Current().hasSoftwareGraphics = false;
    EXPECT_EQ(CountInASecond(false), std::pair(61, 61)); // the first one comes at once
    // The first picture uses up half of the second, and the other half has room for 30 more at 60
    // a second.
    EXPECT_EQ(CountInASecond(false, 500), std::pair(31, 31)) << "a late picture is followed by no burst";
    // 408 frames of 1 ms and 46 pictures of 5 ms make 638 ms of work, so even with work pending
    // the pacer waits for the rest of the second.
    EXPECT_EQ(CountInASecond(true), std::pair(408, 46));
    Device::Current().hasSoftwareGraphics = true;
    EXPECT_EQ(CountInASecond(false), std::pair(31, 31));
}

/// What the program tells a terminal without a display, before it ends with `code`; `setting` is one of its
/// environment. A leak checker would find the graphics driver's leaks, and end it with a code of its own.
std::string Complain(const std::string& program, const std::string& setting, const std::string& argument = "",
                     int code = Screen::NoGraphicsExitCode)
{
    const TemporaryFolder folder;
    // The -u options come before the setting, which may thus bring DISPLAY back. Setting and
    // argument stand unquoted, so that one string can hold several, as the callers below use it. A
    // program that hangs is ended after 60 seconds, and timeout then reports 124.
    const std::string command = fmt::format("env -u WAYLAND_DISPLAY -u XDG_RUNTIME_DIR -u DISPLAY {0} "
                                            "ASAN_OPTIONS=$ASAN_OPTIONS:detect_leaks=0 "
                                            "XDG_DATA_HOME='{1}' timeout 60 '{2}' {3} 2>'{1}/log'",
                                            setting, folder.Path(), program, argument);
    EXPECT_EQ(WEXITSTATUS(std::system(command.c_str())), code);
    return Files::Read(folder / "log").value_or("");
}

TEST(Program, SaysWhatItLacksToShowAnythingAndEnds)
{
    const std::string program = BRIGADE_PACKAGE "/brigade";
    EXPECT_THAT(Complain(program, "DISPLAY=:4711"), HasSubstr("There is no display to play on"));
    EXPECT_THAT(Complain(program, "__EGL_VENDOR_LIBRARY_DIRS=/nowhere"),
                HasSubstr("There is no usable OpenGL ES 3.0: "));
}

TEST(Program, LeavesNoHoleInTheShaderCacheThatAFullDiskCouldNotFill)
{
    const TemporaryFolder cache;
    Complain(BRIGADE_PACKAGE "/brigade", "DISPLAY=:4711 XDG_CACHE_HOME=" + cache.Path());
    struct stat index;
    if (stat((cache / "mesa_shader_cache/index").c_str(), &index) != 0)
        GTEST_SKIP() << "this driver has none";
    // st_blocks counts the units of 512 bytes that are really allocated, while st_size is the
    // length with its holes. A full file of 1000000 bytes needs at least 1954 of them.
    EXPECT_GE(index.st_blocks * 512, index.st_size);
}

TEST(Program, TakesAnArgumentInPlaceOfTheConfigurationsValue)
{
    // Without its package it has no configuration to ask.
    const TemporaryFolder folder;
    for (const auto& file : std::filesystem::directory_iterator(BRIGADE_PACKAGE))
        if (file.is_regular_file())
            std::filesystem::copy(file, folder.Path());
    const std::string program = folder / "brigade";
    // Shows that the message does come without the argument; otherwise its absence in the next run
    // would prove nothing.
    EXPECT_THAT(Complain(program, "DISPLAY=:4711"), HasSubstr("config.bytes error"));
    EXPECT_THAT(Complain(program, "DISPLAY=:4711", "gm=false"), Not(HasSubstr("config.bytes error")));
}

TEST(Program, ShowsHowToWriteAnArgumentThatHasNoKey)
{
    // The shell splits the last one into two arguments, so a single word without a key is enough
    // to be refused, even after a valid one.
    for (const std::string argument : {"192.168.0.5", "--help", "gm=false Ann"})
        EXPECT_THAT(Complain(BRIGADE_PACKAGE "/brigade", "DISPLAY=:4711", argument, 2),
                    HasSubstr("gateway=192.168.0.5"));
}

TEST(Program, MayBeCopiedAnywhereWithItsPackage)
{
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "the sanitizers write the folder of each header into the program";
#endif
    const std::string build = std::filesystem::path(BRIGADE_PACKAGE).parent_path();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(BRIGADE_PACKAGE))
        EXPECT_TRUE(!entry.is_regular_file() || Files::Read(entry.path())->find(build) == std::string::npos)
            << entry.path();
}

} // namespace
} // namespace brigade
