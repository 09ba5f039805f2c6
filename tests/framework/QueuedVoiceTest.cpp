/*
 * Drives the queued voice client against a scripted voice service and a scripted Android phone.
 * The service answers nothing by itself: requests are written to one list of calls, and a test
 * then changes a session's state or runs its stored completion to let the queue go on. Update
 * stands for a frame, so nearly every step is a request, some frames, an answer and some more
 * frames. The normal path is login, connect, then unmuting as far as the switches and the pause
 * allow. The tests also cover pausing, changing rooms, failures, late answers, quitting, and the
 * choice between loudspeaker and headset.
 */
#include "framework/voice/QueuedVoice.h"
#include "framework/ports/AndroidBroadcasts.h"
#include "framework/ports/AppTelemetry.h"
#include "framework/ports/PlayerAccount.h"
#include "framework/ports/StoredSettings.h"
#include "framework/voice/VoiceClientFactory.h"
#include "platform/device/AndroidHost.h"
#include "platform/scene/MainThread.h"
#include "support/CapturedLog.h"
#include "support/Plugged.h"

#include <gtest/gtest.h>
#include <list>

namespace brigade
{

namespace
{

/// A voice service that does what it is told when the test says so.
struct Service
{
    struct Channel : VoiceChannelSession
    {
        Channel(std::string channelName, Service& owner) : name(std::move(channelName)), service(owner) {}

        int State() const override { return state; }
        std::string Name() const override { return name; }
        std::vector<VoiceParticipant> Participants() const override { return participants; }
        void Watch(VoicePropertyListener listener) override { watcher = std::move(listener); }
        void BeginConnect(const VoiceTokenTerms&, VoiceCompletion completion) override
        {
            service.calls.push_back("connect " + name);
            // Kept instead of run, so the test decides when the service answers, or whether it
            // does at all.
            done = std::move(completion);
        }
        // The request alone does not change the state; a test has to call Become(Disconnected) to
        // confirm it.
        void Disconnect() override { service.calls.push_back("disconnect " + name); }

        void Become(int newState)
        {
            state = newState;
            // Works on a copy, because the listener may clear or replace watcher while it runs,
            // and that would destroy the function being called. The state is set first, so the
            // listener reads the new one.
            if (const auto told = watcher)
                told("AudioState");
        }

        std::string name;
        Service& service;
        int state = Disconnected;
        std::vector<VoiceParticipant> participants;
        VoicePropertyListener watcher;
        VoiceCompletion done;
    };

    struct Login : VoiceLoginSession
    {
        explicit Login(Service& owner) : service(owner) {}

        int State() const override { return state; }
        void Watch(VoicePropertyListener listener) override { watcher = std::move(listener); }
        void BeginLogin(const std::string& server, const VoiceTokenTerms& token, VoiceCompletion completion) override
        {
            service.calls.push_back("login " + server + " " + token.key);
            done = std::move(completion);
        }
        void Logout() override
        {
            service.calls.emplace_back("logout");
            // Unlike a channel's Disconnect, this takes effect at once and without telling the
            // watcher.
            state = LoggedOut;
        }
        VoiceChannelSession& ChannelSession(const VoiceIdentity& channel) override
        {
            // The channels sit in a list, so references to earlier ones stay valid when another is
            // added.
            return service.channels.emplace_back(channel.name, service);
        }
        // The session stays in the list, so a test may still inspect a channel after it was
        // deleted.
        void DeleteChannelSession(VoiceChannelSession&) override { service.calls.emplace_back("delete"); }

        void Become(int newState)
        {
            state = newState;
            if (const auto told = watcher)
                told("State");
        }

        Service& service;
        int state = LoggedOut;
        VoicePropertyListener watcher;
        VoiceCompletion done;
    };

    struct Devices : VoiceDevices
    {
        void SetMuted(bool value) override { muted = value; }
        bool Muted() const override { return muted; }
        std::vector<std::string> Available() const override { return {"Default System Device", "Voice Communication"}; }
        std::string Active() const override { return active; }
        void BeginSetActive(const std::string& name) override { active = name; }
        // Answers within the call itself, so nothing has to be driven from the test.
        void BeginRefresh(std::function<void()> refreshed) override { refreshed(); }
        void SetVolumeAdjustment(int value) override { adjustment = value; }

        // Starts muted, so an open microphone or speaker in a test is the work of the code under
        // test.
        bool muted = true;
        std::string active = "Default System Device";
        int adjustment = 0;
    };

    // Owns nothing but a reference: the login and the devices belong to Service and can be
    // inspected after the client is gone.
    struct Client : VoiceClient
    {
        explicit Client(Service& owner) : service(owner) {}
        ~Client() override { service.calls.emplace_back("gone"); }

        VoiceLoginSession& LoginSession(const VoiceIdentity& account) override
        {
            service.account = account.issuer + "/" + account.name + "/" + account.domain;
            return service.login;
        }
        VoiceDevices& InputDevices() override { return service.microphone; }
        VoiceDevices& OutputDevices() override { return service.speaker; }

        Service& service;
    };

    std::string account;
    // Login just stores the reference, so it does no harm that the members below are not built
    // yet.
    Login login{*this};
    std::list<Channel> channels;
    Devices microphone;
    Devices speaker;
    std::vector<std::string> calls;
};

/// Android's sound service, which writes down what it is told.
struct Phone : AndroidObject
{
    Value Invoke(std::string_view method, const std::vector<Value>& arguments) override
    {
        // One object plays the activity, the sound service and the Bluetooth adapter, so it
        // returns itself for each.
        if (method == "getSystemService" || method == "getAdapter")
            return self.lock();
        if (method == "getProfileConnectionState")
            return bluetooth;
        // Checked ahead of the normal answer, so a broken phone fails at this one call and still
        // obeys the others.
        if (method == "isWiredHeadsetOn" && isBroken)
            throw std::runtime_error("no such method");
        if (method == "isWiredHeadsetOn")
            return wired;
        if (method == "setSpeakerphoneOn")
            loudspeaker = std::get<bool>(arguments[0]);
        if (method == "setMode")
            mode = std::get<int>(arguments[0]);
        return {};
    }

    // With 0 for other fields, a mode of 3 means a call is on and 0 means the phone was put back.
    Value Field(std::string_view name) override { return name == "MODE_IN_COMMUNICATION" ? 3 : 0; }

    // Has to be set after the phone is created; a weak pointer, since a shared one would keep the
    // phone alive for ever.
    std::weak_ptr<AndroidObject> self;
    // Android's connection state: 0 is disconnected, 1 connecting, 2 connected.
    int bluetooth = 0;
    bool wired = false;
    bool isBroken = false;
    bool loudspeaker = false;
    int mode = 0;
};

struct Broadcast : AndroidObject
{
    Broadcast(std::string actionName, int value) : action(std::move(actionName)), state(value) {}

    Value Invoke(std::string_view method, const std::vector<Value>&) override
    {
        // Whatever is asked besides the action gets the state, so the name of the extra is not
        // checked.
        return method == "getAction" ? Value(action) : Value(state);
    }

    std::string action;
    int state;
};

struct Player : Plugged<AndroidBroadcasts, AppTelemetry, PlayerAccount, StoredSettings>
{
    uint64_t PlayerId() override { return 77; }
    int Setting(SettingItem) override { return 250; }
    void LogPoint(int point, const std::map<std::string, std::string>&) override { points.push_back(point); }
    // The list of actions is ignored, so a test can send any broadcast through the stored
    // function.
    void ListenToBroadcasts(const std::vector<std::string>&,
                            std::function<void(const AndroidObject::Pointer&)> told) override
    {
        broadcasts = std::move(told);
    }
    void ClearBroadcastReceivers() override { broadcasts = nullptr; }

    std::vector<int> points;
    std::function<void(const AndroidObject::Pointer&)> broadcasts;
};

// The fixture is itself the factory and the Android host, both plugged in by its base classes
// before voice is built.
class QueuedVoiceTest : public testing::Test, public Plugged<VoiceClientFactory, AndroidHost>
{
protected:
    // Init runs after all members exist; it may call Create, which needs service.
    QueuedVoiceTest() { EXPECT_TRUE(voice.Init()); }

    std::unique_ptr<VoiceClient> Create() override { return std::make_unique<Service::Client>(service); }
    AndroidObject::Pointer Activity() override { return activity; }

    // The queue moves on during Update, and a few frames let one answer lead to the next request.
    void Run(int frames = 3)
    {
        for (int i = 0; i < frames; ++i)
            voice.Update();
    }

    /// Joins a channel, with the service answering as it should.
    Service::Channel& Join(const std::string& name)
    {
        voice.PrepareChannel(name, 0);
        voice.JoinChannel(true, false);
        Run();
        // The login has to be answered first: the service has no channel before that, and back()
        // on an empty list is undefined.
        service.login.Become(VoiceLoginSession::LoggedIn);
        Run();
        service.channels.back().Become(VoiceChannelSession::Connected);
        Run();
        return service.channels.back();
    }

    CapturedLog log;
    AndroidObject::Pointer activity = std::make_shared<AndroidObject>();
    Player player;
    Service service;
    // Declared last and so destroyed first: its client still writes to service when it goes.
    QueuedVoice voice{{"https://voice", "kitchen", "issuer", "key", ""}};
};

} // namespace

TEST_F(QueuedVoiceTest, LogsInThenJoinsThenOpensTheMicrophone)
{
    voice.PrepareChannel("Room-A", 0);
    // An empty name does not replace the room prepared before it, as the connection to room-a
    // below shows.
    voice.PrepareChannel("", 0);
    voice.JoinChannel(true, false);
    Run();
    EXPECT_EQ(service.account, "issuer/77/kitchen");
    EXPECT_EQ(service.calls, std::vector<std::string>{"login https://voice key"});

    service.login.Become(VoiceLoginSession::LoggedIn);
    Run();
    // The room name is sent in lower case.
    EXPECT_EQ(service.calls.back(), "connect room-a");
    // Asking to connect is not enough to open the microphone; that waits for the channel to be
    // connected.
    EXPECT_TRUE(service.microphone.muted);

    auto& channel = service.channels.back();
    channel.participants = {{true, true}, {false, false}};
    // The participants are already listed, but without a connection the energy stays 0.
    EXPECT_EQ(voice.GetSpeakEnergy(), 0);
    channel.Become(VoiceChannelSession::Connected);
    Run();
    EXPECT_FALSE(service.microphone.muted);
    // The join asked for the microphone and not for the speaker, so just one of them opens.
    EXPECT_TRUE(service.speaker.muted);
    EXPECT_EQ(service.speaker.adjustment, -10);
    EXPECT_EQ(voice.GetSpeakEnergy(), 1);
    EXPECT_EQ(voice.GetListenEnergy(), 0);
}

TEST_F(QueuedVoiceTest, IsMutedWhilePausedWhateverIsWanted)
{
    // Before there is a channel.
    voice.OnPause(true);
    // The join asks for an open microphone, but the pause that began earlier has the last word.
    Join("one");
    EXPECT_TRUE(service.microphone.muted);
    EXPECT_TRUE(service.speaker.muted);
    voice.OnPause(false);
    // The end of the pause brings back what the join wanted, not everything: the speaker stays
    // off.
    EXPECT_FALSE(service.microphone.muted);
    EXPECT_TRUE(service.speaker.muted);

    // Twice, with the switches changed in between.
    voice.OnPause(true);
    voice.EnableLocalAudio(false);
    voice.EnableRemoteAudio(true);
    // A second pause must not take the muted devices for the wish to return to; what counts
    // afterwards are the switches as changed in between.
    voice.OnPause(true);
    EXPECT_TRUE(service.microphone.muted);
    EXPECT_TRUE(service.speaker.muted);
    voice.OnPause(false);
    EXPECT_TRUE(service.microphone.muted);
    EXPECT_FALSE(service.speaker.muted);

    // The connection comes while paused, the end of the join after.
    voice.ClearChannel();
    voice.PrepareChannel("two", 0);
    voice.JoinChannel(true, true);
    Run();
    service.login.Become(VoiceLoginSession::LoggedIn);
    Run();
    voice.OnPause(true);
    // No frame runs before the check, so being told of the connection must not open the microphone
    // by itself.
    service.channels.back().Become(VoiceChannelSession::Connected);
    EXPECT_TRUE(service.microphone.muted);
    voice.OnPause(false);
    // The rest of the join happens in these frames, after the pause, and both devices open as
    // asked.
    Run();
    EXPECT_FALSE(service.microphone.muted);
    EXPECT_FALSE(service.speaker.muted);
}

TEST_F(QueuedVoiceTest, LeavesAnotherChannelBeforeItJoins)
{
    // Stays valid when "two" is added, because the service keeps its channels in a list.
    auto& first = Join("one");
    service.calls.clear();

    voice.PrepareChannel("two", 0);
    voice.JoinChannel(true, true);
    Run();
    // The new room waits: neither the delete nor the connect is sent until the service confirms
    // the disconnect.
    EXPECT_EQ(service.calls, std::vector<std::string>{"disconnect one"});
    first.Become(VoiceChannelSession::Disconnected);
    Run();
    EXPECT_EQ(service.calls, (std::vector<std::string>{"disconnect one", "delete", "connect two"}));

    // Also when the player changes rooms before the service has answered.
    service.calls.clear();
    auto& second = service.channels.back();
    voice.PrepareChannel("three", 0);
    voice.JoinChannel(true, true);
    Run();
    // The connect to "two" is unanswered, so the queue sends nothing at all, not even a
    // disconnect.
    EXPECT_TRUE(service.calls.empty());
    // Only this answer lets the queue leave "two"; after the disconnect is confirmed, "three"
    // follows.
    second.Become(VoiceChannelSession::Connected);
    Run();
    second.Become(VoiceChannelSession::Disconnected);
    Run();
    EXPECT_EQ(service.calls, (std::vector<std::string>{"disconnect two", "delete", "connect three"}));
}

TEST_F(QueuedVoiceTest, GoesOnAfterAFailedLoginAndAFailedJoin)
{
    voice.PrepareChannel("one", 0);
    voice.JoinChannel(true, true);
    Run();
    // A completion with a text is a failure. It is logged as point 5001, and a failed join further
    // down as 5002.
    service.login.done("no such account");
    Run();
    EXPECT_EQ(player.points, std::vector<int>{5001});
    EXPECT_TRUE(service.microphone.muted);

    // Written directly instead of through Become, so the watcher hears nothing and the next
    // attempt starts from a logged out session.
    service.login.state = VoiceLoginSession::LoggedOut;
    voice.JoinChannel(true, true);
    Run();
    service.login.Become(VoiceLoginSession::LoggedIn);
    Run();
    service.channels.back().done("channel is full");
    Run();
    EXPECT_EQ(player.points, (std::vector<int>{5001, 5002}));

    // The room is still prepared after the failure, so it can be tried again without naming it.
    voice.JoinChannel(true, true);
    Run();
    EXPECT_EQ(service.calls.back(), "connect one");
    // No frame runs between this failure and the next request, so the queue meets both together
    // and still has to reach "two".
    service.channels.back().done("channel is full");

    voice.PrepareChannel("two", 0);
    voice.JoinChannel(true, true);
    Run();
    EXPECT_EQ(service.calls.back(), "connect two");
}

TEST_F(QueuedVoiceTest, AnswersToWhatWasGivenUpDoNotEndWhatCameAfter)
{
    voice.PrepareChannel("one", 0);
    voice.JoinChannel(true, true);
    Run();
    // Copied, because the second login overwrites the stored completion with its own.
    const VoiceCompletion oldLogin = service.login.done;
    voice.ClearChannel();
    voice.JoinChannel(true, true);
    Run();
    // The late answer belongs to the login that was given up. If it were taken for the current
    // one, the new login would end here as failed and "connect one" would not follow.
    oldLogin("cancelled");
    Run();
    service.login.Become(VoiceLoginSession::LoggedIn);
    Run();
    // Stops the test if no channel was made, since back() is used next.
    ASSERT_EQ(service.calls.back(), "connect one");
    service.channels.back().Become(VoiceChannelSession::Connected);
    Run();
    EXPECT_FALSE(service.microphone.muted);
}

TEST_F(QueuedVoiceTest, DoesNothingOnceItHasQuit)
{
    voice.Quit();
    // Drops what quitting itself recorded, so the list shows just what comes later.
    service.calls.clear();
    voice.JoinChannel(true, true);
    voice.LeaveChannel();
    // Twice the usual frames, as both a join and a leave were asked for.
    Run(6);
    voice.ClearChannel();
    EXPECT_TRUE(service.calls.empty());
}

TEST_F(QueuedVoiceTest, ClearingTheChannelLeavesItAtOnce)
{
    auto& channel = Join("one");
    service.calls.clear();
    voice.ClearChannel();
    // No frame was run: all three calls are made inside ClearChannel, without waiting for the
    // service to confirm.
    EXPECT_EQ(service.calls, (std::vector<std::string>{"disconnect one", "delete", "logout"}));

    // What the old channel still reports must not reach the next one.
    EXPECT_FALSE(channel.watcher);
    // ClearChannel logged out, so this join goes through the login again.
    Join("two");
    EXPECT_EQ(voice.GetListenEnergy(), 0);
}

TEST_F(QueuedVoiceTest, TheLoudspeakerIsOnOnlyWithoutAHeadset)
{
    const auto phone = std::make_shared<Phone>();
    phone->self = phone;
    // A Bluetooth headset is connected before the call starts and no broadcast tells of it, so its
    // state has to be asked for.
    phone->bluetooth = 2;
    activity = phone;

    Join("one");
    EXPECT_EQ(phone->mode, 3);
    // The microphone moves from the default device to the one meant for calls.
    EXPECT_EQ(service.microphone.active, "Voice Communication");
    EXPECT_FALSE(phone->loudspeaker);

    // The broadcast is handled on the main thread, so the posted work has to run before the result
    // can be seen.
    const auto tell = [&](const char* action, int state)
    {
        player.broadcasts(std::make_shared<Broadcast>(action, state));
        MainThread::RunPosted();
    };
    tell("android.intent.action.HEADSET_PLUG", 1);
    // 10 is Android's state for an adapter that is off. The wired headset is still plugged in, so
    // the loudspeaker stays off until that goes as well.
    tell("android.bluetooth.adapter.action.STATE_CHANGED", 10);
    EXPECT_FALSE(phone->loudspeaker);
    tell("android.intent.action.HEADSET_PLUG", 0);
    EXPECT_TRUE(phone->loudspeaker);
    // Merely connecting does not count as a headset; the loudspeaker goes off with the 2 that
    // follows.
    tell("android.bluetooth.adapter.action.CONNECTION_STATE_CHANGED", 1);
    EXPECT_TRUE(phone->loudspeaker);
    tell("android.bluetooth.adapter.action.CONNECTION_STATE_CHANGED", 2);
    EXPECT_FALSE(phone->loudspeaker);

    // A broadcast may still be on its way when the call ends.
    player.broadcasts(std::make_shared<Broadcast>("android.intent.action.HEADSET_PLUG", 0));
    voice.Quit();
    // The broadcast was posted before Quit and runs after it. It must not touch the phone any
    // more, so the mode stays at 0.
    MainThread::RunPosted();
    EXPECT_EQ(phone->mode, 0);
    EXPECT_FALSE(player.broadcasts);

    // A phone that fails half-way is told to go back all the same.
    phone->isBroken = true;
    // Quit is not final: the same object can be started again.
    EXPECT_TRUE(voice.Init());
    Join("two");
    EXPECT_TRUE(log.Has(LogLevel::Error, "no such method"));
    // The mode was already set when the headset question threw, so the phone is left half
    // switched.
    EXPECT_EQ(phone->mode, 3);
    voice.Quit();
    // Quit restores the mode although the switch to call sound never finished.
    EXPECT_EQ(phone->mode, 0);
    EXPECT_FALSE(player.broadcasts);
}

} // namespace brigade
