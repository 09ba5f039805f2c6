#pragma once

#include <cstdint>
#include <span>
#include <string>

// The interface of the second voice-chat service's client library. A build that has the library implements these
// classes and plugs an RtcEngineFactory in. All calls and callbacks run on the main thread.

namespace brigade
{

/// How loud one user was in the last report, up to 255.
struct RtcSpeaker
{
    uint32_t uid = 0;
    int volume = 0;
};

/// The statistics of a call so far.
struct RtcStatistics
{
    int duration = 0;
    int64_t txBytes = 0;
    int64_t rxBytes = 0;
    int txKbps = 0;
    int rxKbps = 0;
    int txAudioKbps = 0;
    int rxAudioKbps = 0;
    int users = 0;
};

/// The engine's callbacks.
class IRtcListener
{
public:
    virtual ~IRtcListener() = default;
    virtual void OnJoinChannel(const std::string& channel, uint32_t uid, int elapsed) = 0;
    virtual void OnLeaveChannel(const RtcStatistics& statistics) = 0;
    virtual void OnUserJoined(uint32_t uid, int elapsed) = 0;
    virtual void OnUserOffline(uint32_t uid, int reason) = 0;
    virtual void OnAudioEnergy(std::span<const RtcSpeaker> speakers, int totalVolume) = 0;
    virtual void OnUserMuted(uint32_t uid, bool muted) = 0;
    virtual void OnWarning(int code, const std::string& message) = 0;
    virtual void OnError(int code, const std::string& message) = 0;
    virtual void OnStatistics(const RtcStatistics& statistics) = 0;
    virtual void OnAudioRouteChanged(int route) = 0;
    virtual void OnRequestToken() = 0;
    virtual void OnConnectionInterrupted() = 0;
    virtual void OnConnectionLost() = 0;
};

/// The service's real-time voice engine. No callback runs once it is destroyed.
class RtcEngine
{
public:
    virtual ~RtcEngine() = default;
    virtual std::string Version() const = 0;
    virtual std::string DescribeError(int code) const = 0;
    virtual int MixingDuration() const = 0;
    virtual int MixingPosition() const = 0;

    virtual void SetLogFilter(uint32_t mask) = 0;
    virtual void SetChannelProfile(int profile) = 0;
    virtual void JoinChannel(const std::string& channel, const std::string& info, uint32_t uid) = 0;
    virtual void LeaveChannel() = 0;

    /// Keeps all sound off until Resume, also of a channel that is joined meanwhile.
    virtual void Pause() = 0;
    virtual void Resume() = 0;

    virtual void SetVoiceOnlyMode(bool enable) = 0;
    virtual void SetDefaultRouteToLoudspeaker(bool enable) = 0;
    virtual void EnableLoudspeaker(bool enable) = 0;
    virtual void ReportVolumes(int milliseconds, int smoothing) = 0;
    virtual void SetPlaybackVolume(int percent) = 0;
    virtual void EnableLocalAudio(bool enable) = 0;
    virtual void MuteAllRemoteAudio(bool mute) = 0;
};

} // namespace brigade
