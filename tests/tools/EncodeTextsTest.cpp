/*
 * Runs the encoding script as a separate process in a temporary source tree and compares the files
 * it produces. Run executes a shell command there and fails the test on a non-zero exit, so shell
 * tools such as test and grep serve as checks. Encode runs the script and returns path and content
 * of each output, which lets whole builds be compared as maps. The tests change inputs between two
 * builds and look at what was made anew.
 */
#include "platform/io/Files.h"
#include "support/TemporaryFolder.h"

#include <cstdlib>
#include <filesystem>
#include <gmock/gmock.h>
#include <map>
#include <utility>

namespace brigade
{

namespace
{

/// The script in a small source tree of its own, whose make_map puts the schemas into each map.
class EncodeTexts : public testing::Test
{
protected:
    EncodeTexts()
    {
        Run("mkdir -p tools assets/Map src/data src/protocol");
        std::filesystem::copy_file(BRIGADE_ENCODE_TEXTS, mFolder / "tools/encode-texts");
        Run(R"(printf '#!/bin/sh\ncat src/data/* - > "$1"' > tools/make_map && chmod +x tools/make_map)");
        Run(R"(printf '#!/bin/sh\ncat > "$1/Kitchen.wav"' > tools/make_sounds && chmod +x tools/make_sounds)");
        Run("echo 'syntax = \"proto3\";' | tee src/data/map.proto > src/protocol/login.proto");
        Run("echo protocol > assets/messages.schemas && echo T > assets/Map/kitchen.plan && echo pot > "
            "assets/Pot.model && echo T: Table > legend.plan");
    }

    // An ASSERT leaves just this function, so a test goes on after a failed command, though it is
    // marked as failed.
    void Run(const std::string& command)
    {
        ASSERT_EQ(std::system(("cd '" + mFolder.Path() + "' && " + command).c_str()), 0) << command;
    }

    /// Every file that the script makes in the target, by its path.
    std::map<std::string, std::string> Encode(const std::string& target)
    {
        // No date tells of a change.
        Run("find assets src -exec touch -d @0 {} +");
        // Progress is kept outside the target, in a file named after it with .done added.
        Run("tools/encode-texts assets " + target + " tools/make_map legend.plan tools/make_sounds");
        std::map<std::string, std::string> files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(mFolder / target))
            if (entry.is_regular_file())
                files[entry.path().lexically_relative(mFolder / target)] = Files::Read(entry.path()).value();
        return files;
    }

    const TemporaryFolder mFolder;
};

TEST_F(EncodeTexts, FollowsEachChangeAndEndsLikeACleanBuild)
{
    auto files = Encode("encoded");
    // Three assets, three outputs; the legend lies outside the assets.
    EXPECT_EQ(files.size(), 3);
    // The steps build on one another, for example by removing the model that was just added, so
    // their order matters. All inputs carry the same date, so the script has to notice a change by
    // name or content.
    for (const std::string change : {
             "mv assets/Pot.model assets/Pan.model",
             "echo pan > assets/Pan.model",
             "echo new > assets/New.model",
             "rm assets/New.model",
             "mv assets/Map/kitchen.plan assets/kitchen.plan",
             "echo 'message Map {}' >> src/data/map.proto",
             "echo 'message Login {}' >> src/protocol/login.proto",
             "mv src/protocol/login.proto src/protocol/account.proto",
         })
    {
        Run(change);
        const auto before = std::exchange(files, Encode("encoded"));
        EXPECT_NE(files, before) << change;
    }
    EXPECT_EQ(files, Encode("clean"));
}

TEST_F(EncodeTexts, TouchesNothingWhileNothingHasChanged)
{
    Encode("encoded");
    // The deleted map is not made again and the .done file keeps its date of 0, which shows that
    // the script stopped before doing any work.
    Run("touch -d @0 encoded.done && rm encoded/Map/kitchen.bytes");
    EXPECT_EQ(Encode("encoded").size(), 2);
    Run("test \"$(stat -c %Y encoded.done)\" = 0");
}

TEST_F(EncodeTexts, ShowsWhatThePlanToolNoticesOnce)
{
    Run(R"(printf '\necho odd curve >&2' >> tools/make_map)");
    const std::string encode = "tools/encode-texts assets encoded tools/make_map legend.plan tools/make_sounds 2>&1";
    Run(encode + " | grep 'odd curve'");
    // The new model causes another build, but the plan is unchanged and its notice must not appear
    // again.
    Run("echo new > assets/New.model && test -z \"$(" + encode + ")\"");
}

TEST_F(EncodeTexts, TakesTheByteOrderMarkOffWhatItEncodes)
{
    Run(R"(mkdir src/tables && printf 'syntax = "proto3";\nmessage Dish {\n int32 id = 1; }' > src/tables/dish.proto)");
    Run(R"(printf '# proto-message: Dish\nid: 7' > assets/dish.pbtxt)");
    Run("echo Kitchen > assets/Music.sounds");
    const auto files = Encode("encoded");
    EXPECT_EQ(files.size(), 5);
    // Puts the three bytes of a UTF-8 mark before the first line of the legend and of every asset
    // but the models. The output must stay the same to the byte.
    Run(R"(sed -i '1s/^/\xEF\xBB\xBF/' legend.plan $(find assets -type f ! -name '*.model'))");
    EXPECT_EQ(Encode("encoded"), files);
}

TEST_F(EncodeTexts, KeepsARecordingInPlaceOfASynthesisedSound)
{
    Run("echo synthesised > assets/Music.sounds");
    const auto synthesised = Encode("encoded");
    // Names are matched regardless of case: kitchen.WAV displaces Kitchen.wav and keeps its own
    // spelling. The stray map file is ignored, and once the recording is gone the synthesised
    // sound returns.
    Run("echo recorded > assets/kitchen.WAV && echo old > assets/Map/kitchen.bytes");
    auto recorded = synthesised;
    recorded.erase("Kitchen.wav");
    recorded["kitchen.WAV"] = "recorded\n";
    EXPECT_EQ(Encode("encoded"), recorded) << "but a map is always that of its plan";
    Run("rm assets/kitchen.WAV");
    EXPECT_EQ(Encode("encoded"), synthesised);
}

TEST_F(EncodeTexts, ReplacesWhatABuildOfAnOlderCommitPutThere)
{
    const auto files = Encode("encoded");
    // The .done file is newer than everything else here, so its date alone must not convince the
    // script that the target is up to date.
    Run("cp -r encoded older && echo old > older/Pot.model && rm -r encoded && mv older encoded && touch encoded.done");
    EXPECT_EQ(Encode("encoded"), files);
}

} // namespace

} // namespace brigade
