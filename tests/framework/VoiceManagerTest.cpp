/*
 * Checks the voice manager against a fake engine that records its orders as text. The manager gets
 * its account and volume from Configured and asks the test, which acts as the engine factory, for
 * an engine. A test then goes through Init, PrepareChannel and JoinChannel and compares the
 * recorded calls. Reports in the other direction go through the listener that the engine was
 * given.
 */
#include "framework/voice/VoiceManager.h"
#include "framework/ports/ConfigValues.h"
#include "framework/ports/StoredSettings.h"
#include "framework/voice/RtcEngine.h"
#include "framework/voice/RtcEngineFactory.h"
#include "support/CapturedLog.h"
#include "support/Plugged.h"
#include "support/Scene.h"

#include <fmt/format.h>

namespace brigade
{

namespace
{

/// An engine that writes down what it is told.
struct Engine : RtcEngine
{
    // Keeps references only, so the list and the listener must outlive the engine; even the
    // destructor still writes to the list.
    Engine(std::vector<std::string>& written, IRtcListener& told) : calls(written), listener(told) {}
    ~Engine() override { calls.emplace_back("gone"); }

    std::string Version() const override { return "1"; }
    std::string DescribeError(int) const override { return ""; }
    int MixingDuration() const override { return 0; }
    int MixingPosition() const override { return 0; }
    void SetLogFilter(uint32_t) override {}
    void SetChannelProfile(int) override {}
    void JoinChannel(const std::string& channel, const std::string& info, uint32_t uid) override
    {
        calls.push_back(fmt::format("join {} {} {}", channel, info, uid));
    }
    void LeaveChannel() override { calls.emplace_back("leave"); }
    void Pause() override { calls.emplace_back("pause"); }
    void Resume() override { calls.emplace_back("resume"); }
    void SetVoiceOnlyMode(bool) override {}
    void SetDefaultRouteToLoudspeaker(bool) override {}
    void EnableLoudspeaker(bool) override {}
    void ReportVolumes(int, int) override {}
    void SetPlaybackVolume(int percent) override { calls.push_back(fmt::format("volume {}", percent)); }
    void EnableLocalAudio(bool enable) override { calls.push_back(fmt::format("speak {}", enable)); }
    void MuteAllRemoteAudio(bool mute) override { calls.push_back(fmt::format("mute {}", mute)); }

    std::vector<std::string>& calls;
    IRtcListener& listener;
};

struct Configured : Plugged<ConfigValues, StoredSettings>
{
    int ServerConfigInt(std::string_view key) override { return key == "voice_type" ? 1 : -1; }
    std::string LocalConfig(std::string_view key) override { return key == "voice_app_id" ? appId : ""; }
    // Answers every setting alike. The manager passes it on as "volume 99", a tenth of it.
    int Setting(SettingItem) override { return 990; }

    std::string appId = "app";
};

class VoiceManagerTest : public SceneTest, public Plugged<RtcEngineFactory>
{
protected:
    std::unique_ptr<RtcEngine> Create(const std::string&, IRtcListener& listener) override
    {
        auto made = std::make_unique<Engine>(calls, listener);
        // Ownership goes to the caller. This plain pointer is for reaching the listener and must
        // not be used once the manager has dropped the engine.
        engine = made.get();
        return made;
    }

    // Runs before the members are destroyed, so an engine that goes with the scenes can still
    // write "gone" into calls.
    ~VoiceManagerTest() override { SceneManager::Clear(); }

    CapturedLog log;
    Configured client;
    std::vector<std::string> calls;
    Engine* engine = nullptr;
    VoiceManager& voice = *VoiceManager::Instance();
};

} // namespace

TEST_F(VoiceManagerTest, IsOffWithoutAnAccount)
{
    // Without an app id no engine is told anything, but the wish to speak is still remembered.
    client.appId.clear();
    voice.Init();
    voice.PrepareChannel("one", 1);
    voice.JoinChannel(true, true);
    voice.SetEnableLocalAudio(true);
    EXPECT_TRUE(calls.empty());
    EXPECT_TRUE(voice.EnableLocalAudio());
    EXPECT_FALSE(voice.IsSelfSpeaking());
}

TEST_F(VoiceManagerTest, SpeaksThroughTheEngine)
{
    // The engine's ids have 32 bits, so just the lower half of the player's id, 7, reaches the
    // channel.
    constexpr uint64_t player = (uint64_t{5} << 32) + 7;
    voice.Init();
    voice.PrepareChannel("One", player);
    // The first flag is for speaking and the second for hearing: false arrives as "mute true".
    voice.JoinChannel(true, false);
    EXPECT_EQ(calls, (std::vector<std::string>{"join One extra 7", "volume 99", "speak true", "mute true"}));

    // Id 7 is the player and 3 is someone else, so this one report sets both states.
    const RtcSpeaker speakers[] = {{3, 255}, {7, 51}};
    engine->listener.OnAudioEnergy(speakers, 255);
    EXPECT_TRUE(voice.IsSelfSpeaking());
    EXPECT_TRUE(voice.IsOtherSpeaking());

    // Another channel means leaving this one.
    calls.clear();
    voice.PrepareChannel("Two", player);
    voice.JoinChannel(true, false);
    EXPECT_EQ(calls[0], "leave");
    EXPECT_FALSE(voice.IsSelfSpeaking());

    calls.clear();
    // Quit leaves the channel before it drops the engine. The calls after it must do nothing, so
    // the list ends with "gone".
    voice.Quit();
    voice.OnPause(true);
    voice.LeaveChannel();
    EXPECT_EQ(calls, (std::vector<std::string>{"leave", "gone"}));
}

} // namespace brigade
