/*
 * Runs voice chat as a queue of logins, logouts, joins and leaves, one at a time. The public calls
 * put operations into the queue, and Update takes one step per frame: it fetches an operation,
 * starts it when the session states permit, and ends it once they show the wanted result. Those
 * states come mainly from the watchers on the login and channel sessions, not from the answers to
 * the requests, which matter just for errors. The mute wishes are kept apart from the queue, so
 * they outlast pauses and a new client.
 */
#include "framework/voice/QueuedVoice.h"

#include "framework/ports/AppTelemetry.h"
#include "framework/ports/PlayerAccount.h"
#include "framework/ports/StoredSettings.h"
#include "framework/voice/VoiceClientFactory.h"

#include <algorithm>
#include <cctype>
#include <utility>

namespace brigade
{

namespace
{

constexpr std::chrono::seconds TokenExpiraion{90};

const char* Name(VoiceOperationType type)
{
    // Indexed by the type's value, so the order has to match the enumerators.
    constexpr const char* names[] = {"Login", "Logout", "JoinChannel", "LeaveChannel"};
    return names[static_cast<int>(type)];
}

} // namespace

QueuedVoice::QueuedVoice(VoiceSettings settings) : mSettings(std::move(settings)), mDebug("red", "TessorHelper")
{
    mDebug.SetDebug(true);
}

QueuedVoice::~QueuedVoice()
{
    QueuedVoice::Quit();
}

// While there is no client, Enqueue drops requests and the audio switches merely remember what was
// wanted.
bool QueuedVoice::Init()
{
    if (!VoiceClientFactory::IsPlugged() || mSettings.server.empty() || mSettings.domain.empty() ||
        mSettings.tokenIssuer.empty() || mSettings.tokenKey.empty())
        return false;

    mDebug.Log("Tessor Run In Product Environment.");
    mClient = VoiceClientFactory::Instance().Create();
    if (!mClient)
        return false;
    mDebug.Log("Initialize");
    mLoginState = VoiceLoginSession::LoggedOut;
    mChannelState = VoiceChannelSession::Disconnected;
    return true;
}

void QueuedVoice::Quit()
{
    ClearOperationForce();
    if (!mClient)
        return;
    // The route is built on the client and the sessions come from it, so all of them are let go
    // before it.
    EnableHEC(false);
    mLoginSession = nullptr;
    mChannelSession = nullptr;
    mClient.reset();
    mDebug.Log("Uninitialize");
}

// Drops the queue and the sessions but keeps the channel name and the mute wishes. Nothing is
// joined again until JoinChannel is called.
void QueuedVoice::ReLogin()
{
    Quit();
    Init();
}

void QueuedVoice::OnPause(bool pause)
{
    if (pause == mIsPause)
        return;
    // Set before the two calls, which read it. A microphone switched on during a pause stays
    // muted, and this second pass opens it on return.
    mIsPause = pause;
    EnableLocalAudio(mEnableLocal);
    EnableRemoteAudio(mEnableRemote);
}

void QueuedVoice::PrepareChannel(const std::string& channelName, uint64_t)
{
    // The name is read when the join runs, not when it is queued, so a change in between redirects
    // a waiting join.
    if (!channelName.empty())
        mChannelName = channelName;
}

void QueuedVoice::JoinChannel(bool speak, bool listen)
{
    Enqueue(VoiceOperationType::Login);
    // The callback runs at the end of the operation, so volume and microphone are normally set
    // once the channel is connected.
    Enqueue(VoiceOperationType::JoinChannel,
            [this, speak, listen]
            {
                SetVoiceVolume(StoredSettings::Instance().SettingFloat(SettingItem::VolumeVoice));
                EnableLocalAudio(speak);
                EnableRemoteAudio(listen);
            });
}

void QueuedVoice::LeaveChannel()
{
    // The logout waits in the queue until the channel counts as disconnected.
    Enqueue(VoiceOperationType::LeaveChannel);
    Enqueue(VoiceOperationType::Logout);
}

void QueuedVoice::ClearChannel()
{
    // Not through the queue: it may be stuck, and the microphone must not stay open.
    ClearOperationForce();
    DoLeaveChannel();
    // Does not wait for the service to report the disconnection. It needs the login session to
    // delete the channel session, so it comes before the logout.
    ForgetChannel();
    DoLogout();
}

void QueuedVoice::ClearOperationForce()
{
    // The operation is dropped without its onEnd. An answer that still arrives for it finds no
    // current operation and is just logged.
    mCurrentOperation.reset();
    mOptQueue.clear();
    mLoginState = VoiceLoginSession::LoggedOut;
    mChannelState = VoiceChannelSession::Disconnected;
}

void QueuedVoice::EnableLocalAudio(bool enable)
{
    mEnableLocal = enable;
    if (!mClient)
        return;
    mClient->InputDevices().SetMuted(mIsPause || !enable);
    mDebug.Log("EnableLocalAudio SUCCESS: {0}", !mClient->InputDevices().Muted());
}

void QueuedVoice::EnableRemoteAudio(bool enable)
{
    mEnableRemote = enable;
    if (!mClient)
        return;
    mClient->OutputDevices().SetMuted(mIsPause || !enable);
    mDebug.Log("EnableRemoteAudio SUCCESS: {0}", !mClient->OutputDevices().Muted());
}

void QueuedVoice::SetVoiceVolume(float volume)
{
    if (!mClient)
        return;
    // Maps 0 to -20, 0.5 to 0 and 1 to 20; fractions are cut towards zero.
    const int adjustment = static_cast<int>(volume * 40 - 20);
    mClient->OutputDevices().BeginRefresh(
        [this, adjustment]
        {
            mClient->OutputDevices().SetVolumeAdjustment(adjustment);
            mDebug.Log("SetVoiceVolume {0}", adjustment);
        });
}

float QueuedVoice::GetSpeakEnergy()
{
    return IsSpeaking(true) ? 1.0f : 0.0f;
}

float QueuedVoice::GetListenEnergy()
{
    return IsSpeaking(false) ? 1.0f : 0.0f;
}

bool QueuedVoice::IsSpeaking(bool self) const
{
    if (!mChannelSession || mChannelState != VoiceChannelSession::Connected)
        return false;
    const auto participants = mChannelSession->Participants();
    return std::any_of(participants.begin(), participants.end(),
                       [self](const VoiceParticipant& one) { return one.isSelf == self && one.speechDetected; });
}

// mRoute also tells Step that the channel is connected and that leaving it has not begun.
void QueuedVoice::EnableHEC(bool enable)
{
    if (enable)
        mRoute.emplace(*mClient, mDebug);
    else
        mRoute.reset();
}

void QueuedVoice::Enqueue(VoiceOperationType type, std::function<void()> onEnd)
{
    if (mClient)
        mOptQueue.push_back({type, std::move(onEnd)});
}

void QueuedVoice::Update()
{
    try
    {
        Step();
    }
    catch (const std::exception& error)
    {
        // If onEnd itself threw, the operation is already gone: the name is empty and End does
        // nothing.
        const char* name = mCurrentOperation ? Name(mCurrentOperation->type) : "";
        Debugger::LogError(fmt::format("Tessor action failed, action:{}, loginState:{}, channelState:{}", name,
                                       mLoginState, mChannelState));
        Debugger::LogError(error.what());
        End();
    }
}

void QueuedVoice::Step()
{
    if (!mCurrentOperation)
    {
        if (mOptQueue.empty())
            return;
        mCurrentOperation = std::move(mOptQueue.front());
        mOptQueue.pop_front();
    }

    // Whoever joins while in another channel leaves that one first; the join starts, or starts again, once the service
    // reports it.
    VoiceOperation& operation = *mCurrentOperation;
    if (operation.type == VoiceOperationType::JoinChannel && IsInOtherChannel())
    {
        // Back to Init, because PrepareChannel may have changed the name after this join was
        // started; it then has to start once more for the new channel.
        operation.state = RunningState::Init;
        // DoLeaveChannel resets the route, so the disconnect is not repeated each frame. A channel
        // that is still connecting has no route yet and is left once it is connected.
        if (mRoute)
            DoLeaveChannel();
        return;
    }

    // Checked before starting, so a login while logged in sends no request. A join to the channel
    // already connected ends at once too, and its onEnd applies the new speak and listen.
    if (CanEnd(operation.type))
        End();
    else if (operation.state == RunningState::Init && CanStart(operation.type))
        Start(operation);
}

// Holds an operation back while the service is still changing the same state. A leave queued
// during Connecting, for example, waits for Connected and then starts.
bool QueuedVoice::CanStart(VoiceOperationType type) const
{
    switch (type)
    {
    case VoiceOperationType::Login:
        return mLoginState != VoiceLoginSession::LoggingIn && mLoginState != VoiceLoginSession::LoggingOut;
    case VoiceOperationType::Logout:
        return true;
    default:
        return mChannelState != VoiceChannelSession::Connecting && mChannelState != VoiceChannelSession::Disconnecting;
    }
}

bool QueuedVoice::CanEnd(VoiceOperationType type) const
{
    switch (type)
    {
    case VoiceOperationType::Login:
        return mLoginState == VoiceLoginSession::LoggedIn;
    case VoiceOperationType::Logout:
        return mLoginState == VoiceLoginSession::LoggedOut;
    case VoiceOperationType::JoinChannel:
        return mChannelState == VoiceChannelSession::Connected;
    default:
        return mChannelState == VoiceChannelSession::Disconnected;
    }
}

void QueuedVoice::Start(VoiceOperation& operation)
{
    const VoiceOperationType type = operation.type;
    operation.state = RunningState::Started;
    // Counted before the request is made, because Completion captures the number to recognise its
    // own start.
    ++mStarts;
    Debugger::Log("StartAction: {0}", Name(type));
    switch (type)
    {
    case VoiceOperationType::Login:
        return DoLogin();
    case VoiceOperationType::Logout:
        return DoLogout();
    case VoiceOperationType::JoinChannel:
        return DoJoinChannel();
    case VoiceOperationType::LeaveChannel:
        return DoLeaveChannel();
    }
}

// The regular end, with onEnd. Completion and DoJoinChannel reset the operation directly instead,
// which skips onEnd.
void QueuedVoice::End()
{
    if (!mCurrentOperation)
        return;

    // Out of the way first: the end may ask for more, or clear everything.
    const VoiceOperation ended = std::move(*mCurrentOperation);
    mCurrentOperation.reset();
    if (ended.onEnd)
        ended.onEnd();
    Debugger::Log("EndAction: {0}", Name(ended.type));
}

VoiceCompletion QueuedVoice::Completion(int logPoint, void (QueuedVoice::*giveUp)())
{
    // If the request of start 3 fails while start 4 is running, the numbers differ and the error
    // is logged without touching the current operation.
    return [this, logPoint, giveUp, start = mStarts](const std::string& error)
    {
        // Success ends nothing here; the watcher's state change does that through CanEnd.
        if (error.empty())
            return;
        AppTelemetry::Instance().LogPoint(logPoint);
        Debugger::LogError(error);

        // The answer may come late, when the request was dropped and others wait for theirs.
        if (!mCurrentOperation || start != mStarts)
            return;
        (this->*giveUp)();
        // Without onEnd, so a join refused by the service does not switch the microphone on.
        mCurrentOperation.reset();
    };
}

void QueuedVoice::DoLogin()
{
    const uint64_t player = PlayerAccount::Instance().PlayerId();
    mDebug.Log("Login {0}", player);
    mLoginSession = &mClient->LoginSession({mSettings.tokenIssuer, std::to_string(player), mSettings.domain});
    // Watched before the login begins, so that no state change is missed; Step would wait for it.
    mLoginSession->Watch(
        [this](std::string_view property)
        {
            if (property == "State")
                OnLoginStateChanged();
        });
    mLoginSession->BeginLogin(mSettings.server, {mSettings.tokenKey, TokenExpiraion},
                              Completion(5001, &QueuedVoice::ForgetLogin));
}

void QueuedVoice::ForgetLogin()
{
    // With the watcher gone no report can correct the state any more, so it is set by hand.
    mLoginSession->Watch({});
    mLoginState = VoiceLoginSession::LoggedOut;
}

void QueuedVoice::OnLoginStateChanged()
{
    mLoginState = mLoginSession->State();
    mDebug.Log("LoginStateChanged:{0}", mLoginState);
    if (mLoginState == VoiceLoginSession::LoggedOut)
        mLoginSession->Watch({});
}

void QueuedVoice::DoLogout()
{
    if (!mLoginSession)
        return;
    // Forgotten first, so the state is LoggedOut at once and the queued logout ends in the next
    // step without an answer. The pointer stays, since ForgetChannel needs the session.
    ForgetLogin();
    mLoginSession->Logout();
}

void QueuedVoice::DoJoinChannel()
{
    // After a failed login there is nothing to join with, and nothing to wait for.
    if (!mLoginSession || mLoginSession->State() != VoiceLoginSession::LoggedIn)
    {
        mDebug.Log("[TessorHelper] JoinChannel {0}", mLoginSession ? mLoginSession->State() : 0);
        mCurrentOperation.reset();
        return;
    }

    mDebug.Log("JoinChannel {0}", mChannelName);
    mChannelSession = &mLoginSession->ChannelSession({mSettings.tokenIssuer, WantedChannel(), mSettings.domain});
    mChannelSession->Watch([this](std::string_view property) { OnChannelPropertyChanged(property); });
    mChannelSession->BeginConnect({mSettings.tokenKey, TokenExpiraion}, Completion(5002, &QueuedVoice::ForgetChannel));
}

void QueuedVoice::OnChannelPropertyChanged(std::string_view property)
{
    mDebug.Log(fmt::format("name: {}", property));
    mDebug.Log("GetParticipantValue: {0}", GetListenEnergy());
    if (property != "AudioState")
        return;

    // Read and logged before ForgetChannel below, which clears mChannelSession.
    mChannelState = mChannelSession->State();
    mDebug.Log(fmt::format("Audio Channel State:{} in {}", mChannelState, mChannelSession->Name()));
    if (mChannelState == VoiceChannelSession::Connected)
    {
        EnableHEC(true);
    }
    else if (mChannelState == VoiceChannelSession::Disconnected)
    {
        // The service may drop the channel by itself: the phone's sound must not stay with a voice that is gone.
        EnableHEC(false);
        // Clearing the session also ends IsInOtherChannel, which lets a join waiting in Step go
        // ahead.
        ForgetChannel();
        mDebug.Log("LeaveChannel End");
    }
}

void QueuedVoice::ForgetChannel()
{
    mChannelState = VoiceChannelSession::Disconnected;
    if (!mChannelSession)
        return;
    // The member is cleared before the session is deleted, so it does not point to a deleted one.
    VoiceChannelSession& session = *std::exchange(mChannelSession, nullptr);
    session.Watch({});
    mLoginSession->DeleteChannelSession(session);
}

void QueuedVoice::DoLeaveChannel()
{
    if (!mChannelSession)
        return;
    try
    {
        // Sets no state: the queue waits for the watcher to report Disconnected, while
        // ClearChannel forgets the channel itself.
        EnableHEC(false);
        mDebug.Log("LeaveChannel Start");
        mChannelSession->Disconnect();
    }
    catch (const std::exception& error)
    {
        // Caught here so that ClearChannel still goes on to forget the channel and log out.
        Debugger::LogError(error.what());
    }
}

bool QueuedVoice::IsInOtherChannel() const
{
    return mChannelSession && mChannelSession->Name() != WantedChannel();
}

std::string QueuedVoice::WantedChannel() const
{
    std::string name = mChannelName;
    // Joining and comparing both use this lower-case form, so "Room7" and "room7" are the same
    // channel. The unsigned char matters, as tolower is undefined for negative values other than
    // EOF.
    std::transform(name.begin(), name.end(), name.begin(), [](unsigned char c) { return std::tolower(c); });
    return name;
}

} // namespace brigade
