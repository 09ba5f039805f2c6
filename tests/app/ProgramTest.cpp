#include "app/GameLoop.h"
#include "platform/device/AndroidHost.h"
#include "platform/render/RenderPipeline.h"
#include "screen/Screen.h"
#include "support/Plugged.h"
#include "support/TemporaryFolder.h"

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

/// A device whose pictures fail once the platform's SDK has started, which prints the exceptions that it is to record.
struct FailingDevice : Plugged<AndroidHost, RenderPipeline>
{
    struct Sdk : AndroidObject
    {
        Value Invoke(std::string_view method, const std::vector<Value>& arguments) override
        {
            isStarted |= method == "initNativeSDK";
            if (method == "recordException")
                std::fprintf(stderr, "recorded: %s\n", std::get<std::string>(arguments[1]).c_str());
            return {};
        }

        bool isStarted = false;
    };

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
    EXPECT_EXIT(std::_Exit(PlayUntilAPictureFails()), testing::ExitedWithCode(1), "recorded: out of memory\n");
}

TEST(Program, SaysWhatItLacksToShowAnythingAndEnds)
{
    const TemporaryFolder folder;
    for (const auto& [setting, reason] : {std::pair{"DISPLAY=:4711", "There is no display to play on"},
                                          {"LIBGL_DRIVERS_PATH=/nowhere", "There is no usable OpenGL ES 3.0: "}})
    {
        const std::string command = fmt::format("env -u WAYLAND_DISPLAY -u XDG_RUNTIME_DIR -u DISPLAY {2} "
                                                "XDG_DATA_HOME='{0}' timeout 60 '{1}/brigade' 2>'{0}/log'",
                                                folder / "", BRIGADE_PACKAGE, setting);
        EXPECT_NE(std::system(command.c_str()), 0);
        EXPECT_THAT(Files::Read(folder / "log").value_or(""), HasSubstr(reason));
    }
}

TEST(Program, MayBeCopiedAnywhereWithItsPackage)
{
    const std::string build = std::filesystem::path(BRIGADE_PACKAGE).parent_path();
    for (const auto& entry : std::filesystem::recursive_directory_iterator(BRIGADE_PACKAGE))
        EXPECT_TRUE(!entry.is_regular_file() || Files::Read(entry.path())->find(build) == std::string::npos)
            << entry.path();
}

} // namespace
} // namespace brigade
