/*
 * Runs voice chat on an RtcEngine, to which requests pass at once, without a queue. Init gets the
 * engine from the factory with this object as its listener, and PrepareChannel stores the name and
 * uid that a later JoinChannel uses. The engine's volume reports set the two energies that tell
 * who speaks, while the other callbacks only write to the log. Before Init succeeds and after Quit
 * mEngine is null, and requests to the engine are dropped.
 */
#include "framework/voice/RtcVoice.h"

#include "core/Debugger.h"
#include "framework/ports/StoredSettings.h"
#include "framework/voice/RtcEngineFactory.h"

namespace brigade
{

namespace
{

template <typename... Arguments>
void Tell(fmt::format_string<Arguments...> format, Arguments&&... arguments)
{
    Debugger::Log("[QuorinHelper]" + fmt::format(format, std::forward<Arguments>(arguments)...));
}

} // namespace

RtcVoice::RtcVoice(VoiceSettings settings) : mSettings(std::move(settings))
{
}

RtcVoice::~RtcVoice()
{
    RtcVoice::Quit();
}

bool RtcVoice::Init()
{
    if (mSettings.appId.empty())
        return false;
    // A second Init, as from ReLogin, keeps the engine and only sets its log filter and profile
    // again.
    if (!mEngine)
        mEngine = RtcEngineFactory::Instance().Create(mSettings.appId, *this);
    // The factory gives null in a build without the library; VoiceManager drops this object when
    // it gets false.
    if (!mEngine)
        return false;
    mEngine->SetLogFilter(0x0F);
    mEngine->SetChannelProfile(0);
    return true;
}

void RtcVoice::Quit()
{
    // Leaving needs the engine, so it comes before the reset.
    LeaveChannel();
    mEngine.reset();
}

void RtcVoice::ReLogin()
{
    LeaveChannel();
    Init();
}

void RtcVoice::OnPause(bool pause)
{
    if (!mEngine)
        return;
    if (pause)
        mEngine->Pause();
    else
        mEngine->Resume();
}

void RtcVoice::PrepareChannel(const std::string& channelName, uint64_t uid)
{
    // An empty name changes nothing: the former name and uid stay for the next join.
    if (channelName.empty())
        return;
    mChannelName = channelName;
    mUid = uid;
}

void RtcVoice::JoinChannel(bool speak, bool listen)
{
    if (!mEngine)
        return;
    // With "a" joined and "b" prepared, "a" is left first; joining "a" again leaves nothing.
    // LeaveChannel clears mJoinedChannel, so the new name is stored only afterwards.
    if (!mJoinedChannel.empty() && mJoinedChannel != mChannelName)
        LeaveChannel();

    mJoinedChannel = mChannelName;
    mEngine->JoinChannel(mChannelName, "extra", ServiceId());
    SetVoiceOnlyMode(true);
    mEngine->SetDefaultRouteToLoudspeaker(true);
    mEngine->EnableLoudspeaker(true);
    // These reports are what raises mSpeakEnergy and mListenEnergy above 0.
    mEngine->ReportVolumes(200, 3);
    // Each join takes the volume from the stored setting, whatever SetVoiceVolume was given
    // before.
    SetVoiceVolume(StoredSettings::Instance().SettingFloat(SettingItem::VolumeVoice));
    EnableLocalAudio(speak);
    EnableRemoteAudio(listen);
}

void RtcVoice::LeaveChannel()
{
    mJoinedChannel.clear();
    // No report will tell that it is quiet now.
    mSpeakEnergy = mListenEnergy = 0;
    if (mEngine)
        mEngine->LeaveChannel();
}

void RtcVoice::EnableLocalAudio(bool enable)
{
    if (mEngine)
        mEngine->EnableLocalAudio(enable);
}

void RtcVoice::EnableRemoteAudio(bool enable)
{
    if (mEngine)
        mEngine->MuteAllRemoteAudio(!enable);
}

void RtcVoice::SetVoiceVolume(float volume)
{
    // 0.5 becomes 50 percent; the cast cuts off any fraction, and the range is not limited here.
    if (mEngine)
        mEngine->SetPlaybackVolume(static_cast<int>(volume * 100));
}

void RtcVoice::SetVoiceOnlyMode(bool enable)
{
    if (mEngine)
        mEngine->SetVoiceOnlyMode(enable);
}

void RtcVoice::OnAudioEnergy(std::span<const RtcSpeaker> speakers, int totalVolume)
{
    if (speakers.empty())
        Tell("onVolumeIndication only local {}", totalVolume);
    for (const RtcSpeaker& speaker : speakers)
        Tell("{} onVolumeIndication {} {}", speakers.size(), speaker.uid, speaker.volume);

    // The float divisor keeps the fraction: 51 gives 0.2, where whole numbers would give 0.
    mListenEnergy = totalVolume / 255.0f;
    for (const RtcSpeaker& speaker : speakers)
    {
        // Ids are compared in the 32-bit form that JoinChannel gave the engine, since mUid itself
        // may be wider.
        if (speaker.uid != ServiceId())
            continue;
        mSpeakEnergy = speaker.volume / 255.0f;
        break;
    }
}

void RtcVoice::OnJoinChannel(const std::string& channel, uint32_t uid, int)
{
    // A callback made from inside the factory's Create, or while reset destroys the engine, would
    // find mEngine null.
    Tell("joinChannel callback uid: {}, channel: {}, version: {}", uid, channel, mEngine ? mEngine->Version() : "");
}

void RtcVoice::OnLeaveChannel(const RtcStatistics& call)
{
    Tell("onLeaveChannel callback duration {}, tx: {}, rx: {}, tx kbps: {}, rx kbps: {}", call.duration, call.txBytes,
         call.rxBytes, call.txKbps, call.rxKbps);
}

void RtcVoice::OnUserJoined(uint32_t uid, int elapsed)
{
    Tell("onUserJoined callback uid {} {}", uid, elapsed);
}

void RtcVoice::OnUserOffline(uint32_t uid, int reason)
{
    Tell("onUserOffline callback uid {} {}", uid, reason);
}

void RtcVoice::OnUserMuted(uint32_t uid, bool muted)
{
    Tell("onUserMuted callback uid {} {}", uid, muted);
}

void RtcVoice::OnWarning(int code, const std::string& message)
{
    Tell("onWarning callback {} {} {}", code, message, mEngine ? mEngine->DescribeError(code) : "");
}

void RtcVoice::OnError(int code, const std::string& message)
{
    Tell("onError callback {} {} {}", code, message, mEngine ? mEngine->DescribeError(code) : "");
}

void RtcVoice::OnStatistics(const RtcStatistics& call)
{
    Tell("onRtcStats callback duration {}, tx: {}, rx: {}, tx kbps: {}, rx kbps: {}, tx(a) kbps: {}, rx(a) kbps: {} "
         "users {}",
         call.duration, call.txBytes, call.rxBytes, call.txKbps, call.rxKbps, call.txAudioKbps, call.rxAudioKbps,
         call.users);
    if (mEngine)
        Tell("Mixing File Meta {}, {}", mEngine->MixingDuration(), mEngine->MixingPosition());
}

void RtcVoice::OnAudioRouteChanged(int route)
{
    Tell("onAudioRouteChanged {}", route);
}

void RtcVoice::OnRequestToken()
{
    Tell("OnRequestToken");
}

void RtcVoice::OnConnectionInterrupted()
{
    Tell("OnConnectionInterrupted");
}

void RtcVoice::OnConnectionLost()
{
    Tell("OnConnectionLost");
}

} // namespace brigade
