/*
 * Carries voice chat over an engine that calls back into the same object. The prepared channel is
 * kept apart from the joined one, so that a join can tell whether another must be left first.
 * Private inheritance from IRtcListener lets only this class hand itself out as the listener, and
 * the engine reaches the private callbacks through that interface.
 */
#pragma once

#include "framework/voice/IVoice.h"
#include "framework/voice/RtcEngine.h"
#include "framework/voice/VoiceSettings.h"

#include <memory>

namespace brigade
{

/// The second voice-chat service: requests go straight to its engine, whose volume reports tell who speaks.
class RtcVoice : public IVoice, private IRtcListener
{
public:
    explicit RtcVoice(VoiceSettings settings);
    ~RtcVoice() override;

    bool Init() override;
    void Quit() override;
    void OnPause(bool pause) override;
    // Nothing waits for its turn here: results come through the listener's callbacks.
    void Update() override {}
    void PrepareChannel(const std::string& channelName, uint64_t uid) override;
    void JoinChannel(bool speak, bool listen) override;
    void LeaveChannel() override;
    void EnableLocalAudio(bool enable) override;
    void EnableRemoteAudio(bool enable) override;
    void SetVoiceVolume(float volume) override;
    float GetSpeakEnergy() override { return mSpeakEnergy; }
    float GetListenEnergy() override { return mListenEnergy; }
    void ReLogin() override;

    /// Whether the engine carries voices only.
    void SetVoiceOnlyMode(bool enable);

private:
    void OnJoinChannel(const std::string& channel, uint32_t uid, int elapsed) override;
    void OnLeaveChannel(const RtcStatistics& statistics) override;
    void OnUserJoined(uint32_t uid, int elapsed) override;
    void OnUserOffline(uint32_t uid, int reason) override;
    void OnAudioEnergy(std::span<const RtcSpeaker> speakers, int totalVolume) override;
    void OnUserMuted(uint32_t uid, bool muted) override;
    void OnWarning(int code, const std::string& message) override;
    void OnError(int code, const std::string& message) override;
    void OnStatistics(const RtcStatistics& statistics) override;
    void OnAudioRouteChanged(int route) override;
    void OnRequestToken() override;
    void OnConnectionInterrupted() override;
    void OnConnectionLost() override;

    /// The service knows users by 32 bits.
    uint32_t ServiceId() const { return static_cast<uint32_t>(mUid); }

    VoiceSettings mSettings;
    // Calls back into this object, so it must not outlive it; Quit, which the destructor runs,
    // destroys it.
    std::unique_ptr<RtcEngine> mEngine;
    // The channel for the next join; it stays when a channel is left.
    std::string mChannelName;
    std::string mJoinedChannel; ///< empty while in none
    // Kept whole; ServiceId passes on the lower 32 bits, so 4294967301 becomes 5.
    uint64_t mUid = 0;
    // The own volume from the last report that named it, divided by 255; 0 again after leaving.
    float mSpeakEnergy = 0;
    float mListenEnergy = 0;
};

} // namespace brigade
