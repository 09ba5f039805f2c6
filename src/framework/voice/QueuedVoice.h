#pragma once

#include "core/DebugModel.h"
#include "framework/voice/IVoice.h"
#include "framework/voice/VoiceAudioRoute.h"
#include "framework/voice/VoiceClient.h"
#include "framework/voice/VoiceOperation.h"
#include "framework/voice/VoiceSettings.h"

#include <deque>
#include <memory>
#include <optional>

namespace brigade
{

/// The first voice-chat service. Its login and channel change state in their own time, so requests wait in a queue,
/// each until the service reports the state that ends it.
class QueuedVoice : public IVoice
{
public:
    explicit QueuedVoice(VoiceSettings settings);
    ~QueuedVoice() override;

    bool Init() override;
    void Quit() override;
    void OnPause(bool pause) override;
    void Update() override;
    void PrepareChannel(const std::string& channelName, uint64_t uid) override;
    void JoinChannel(bool speak, bool listen) override;
    void LeaveChannel() override;
    void ClearChannel() override;
    void EnableLocalAudio(bool enable) override;
    void EnableRemoteAudio(bool enable) override;
    void SetVoiceVolume(float volume) override;
    float GetSpeakEnergy() override;
    float GetListenEnergy() override;
    void ReLogin() override;

    /// Asks for a login or a logout alone.
    void Login() { Enqueue(VoiceOperationType::Login); }
    void Logout() { Enqueue(VoiceOperationType::Logout); }

    /// Drops every request, waiting or running, without running its end.
    void ClearOperationForce();

private:
    void Enqueue(VoiceOperationType type, std::function<void()> onEnd = {});
    void Step();
    bool CanStart(VoiceOperationType type) const;
    bool CanEnd(VoiceOperationType type) const;
    void Start(VoiceOperation& operation);
    void End();

    /// What the service answers to the request that starts now. An error is reported and ends the request.
    VoiceCompletion Completion(int logPoint, void (QueuedVoice::*giveUp)());

    void DoLogin();
    void DoLogout();
    void DoJoinChannel();
    void DoLeaveChannel();
    void OnLoginStateChanged();
    void ForgetLogin();
    void OnChannelPropertyChanged(std::string_view property);
    void ForgetChannel();

    /// Has the phone's sound follow the voice, or no more.
    void EnableHEC(bool enable);

    bool IsInOtherChannel() const;
    std::string WantedChannel() const;
    bool IsSpeaking(bool self) const;

    VoiceSettings mSettings;
    DebugModel mDebug;
    std::unique_ptr<VoiceClient> mClient;
    VoiceLoginSession* mLoginSession = nullptr;
    VoiceChannelSession* mChannelSession = nullptr;
    std::optional<VoiceAudioRoute> mRoute; ///< there from the connection to the start of the leave

    std::string mChannelName;
    bool mIsPause = false;      ///< mutes both, whatever is wanted
    bool mEnableLocal = false;  ///< whether the microphone is wanted
    bool mEnableRemote = false; ///< whether the others are

    std::deque<VoiceOperation> mOptQueue;
    std::optional<VoiceOperation> mCurrentOperation;
    int mStarts = 0; ///< how many requests were started so far
    int mLoginState = VoiceLoginSession::LoggedOut;
    int mChannelState = VoiceChannelSession::Disconnected;
};

} // namespace brigade
