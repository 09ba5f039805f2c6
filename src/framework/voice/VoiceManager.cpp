/*
 * Chooses one voice service by the server's configuration and passes requests on to it.
 * mVoiceEngine is null until Init succeeds, and each request checks it, so without a service
 * nothing happens. Init may run again to change the service.
 */
#include "framework/voice/VoiceManager.h"

#include "core/Debugger.h"
#include "framework/ports/ConfigValues.h"
#include "framework/voice/QueuedVoice.h"
#include "framework/voice/RtcVoice.h"

namespace brigade
{

void VoiceManager::Init()
{
    // The old service is shut down before the settings are read anew; its object goes when the new
    // one is assigned.
    Quit();
    const VoiceSettings settings = VoiceSettings::Read();
    // Only 1 chooses RtcVoice; any other value gives QueuedVoice.
    if (ConfigValues::Instance().ServerConfigInt("voice_type") == 1)
        mVoiceEngine = std::make_unique<RtcVoice>(settings);
    else
        mVoiceEngine = std::make_unique<QueuedVoice>(settings);
    // A service that cannot start, such as RtcVoice without an app id, leaves voice chat off.
    if (!mVoiceEngine->Init())
        mVoiceEngine.reset();
}

void VoiceManager::Quit()
{
    if (mVoiceEngine)
        mVoiceEngine->Quit();
}

void VoiceManager::OnPause(bool pause)
{
    if (mVoiceEngine)
        mVoiceEngine->OnPause(pause);
}

void VoiceManager::Update()
{
    if (mVoiceEngine)
        mVoiceEngine->Update();
}

void VoiceManager::PrepareChannel(const std::string& channelName, uint64_t uid)
{
    Debugger::Log("[VoiceManager] PrepareChannel {0}", channelName);
    if (mVoiceEngine)
        mVoiceEngine->PrepareChannel(channelName, uid);
}

void VoiceManager::JoinChannel(bool speak, bool listen)
{
    Debugger::Log("[VoiceManager] JoinChannel");
    if (mVoiceEngine)
        mVoiceEngine->JoinChannel(speak, listen);
}

void VoiceManager::LeaveChannel()
{
    Debugger::Log("[VoiceManager] LeaveChannel");
    if (mVoiceEngine)
        mVoiceEngine->LeaveChannel();
}

void VoiceManager::ClearChannel()
{
    Debugger::Log("[VoiceManager] ClearChannel");
    if (mVoiceEngine)
        mVoiceEngine->ClearChannel();
}

void VoiceManager::SetVoiceVolume(float volume)
{
    if (mVoiceEngine)
        mVoiceEngine->SetVoiceVolume(volume);
}

void VoiceManager::ReLogin()
{
    if (mVoiceEngine)
        mVoiceEngine->ReLogin();
}

void VoiceManager::SetEnableLocalAudio(bool enable)
{
    // Stored even without a service, so that EnableLocalAudio still returns the last choice.
    mLocalAudio = enable;
    if (mVoiceEngine)
        mVoiceEngine->EnableLocalAudio(enable);
}

void VoiceManager::SetEnableRemoteAudio(bool enable)
{
    mRemoteAudio = enable;
    if (mVoiceEngine)
        mVoiceEngine->EnableRemoteAudio(enable);
}

} // namespace brigade
