#pragma once

#include "framework/scene/ComponentSingleton.h"
#include "framework/voice/IVoice.h"

#include <memory>
#include <string>

namespace brigade
{

/// Voice chat, whichever service the server configuration chooses. Without a service it is off: requests do nothing and
/// nobody speaks.
class VoiceManager : public PersistentComponentSingleton<VoiceManager>
{
public:
    /// Starts the configured service, in place of the one before.
    void Init();
    void Quit();
    void OnPause(bool pause);

    void PrepareChannel(const std::string& channelName, uint64_t uid);
    void JoinChannel(bool speak, bool listen);
    void LeaveChannel();

    /// Leaves and forgets whatever was still to be done.
    void ClearChannel();
    void SetVoiceVolume(float volume);
    bool IsSelfSpeaking() const { return mVoiceEngine && mVoiceEngine->GetSpeakEnergy() > 0; }
    bool IsOtherSpeaking() const { return mVoiceEngine && mVoiceEngine->GetListenEnergy() > 0; }
    void ReLogin();

    /// The microphone's switch, and that of the others' voices, as last set.
    bool EnableLocalAudio() const { return mLocalAudio; }
    void SetEnableLocalAudio(bool enable);
    bool EnableRemoteAudio() const { return mRemoteAudio; }
    void SetEnableRemoteAudio(bool enable);

    /// Voice chat outlives every phase of the game: there is nothing to clear.
    void Clear() override {}

protected:
    void Update() override;

private:
    std::unique_ptr<IVoice> mVoiceEngine; ///< null while voice chat is off
    bool mLocalAudio = false;
    bool mRemoteAudio = false;
};

} // namespace brigade
