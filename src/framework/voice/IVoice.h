#pragma once

#include <cstdint>
#include <string>

namespace brigade
{

/// One voice-chat service, as the game sees it.
class IVoice
{
public:
    virtual ~IVoice() = default;

    /// Starts the service's client; false when the service is not configured or not there. May be called again after
    /// Quit.
    virtual bool Init() = 0;

    /// Stops the service and lets its client go.
    virtual void Quit() = 0;

    /// True mutes everything while the application is in the background, also what is switched on or joined there;
    /// false brings back what is wanted by then.
    virtual void OnPause(bool pause) = 0;

    /// Called once a frame.
    virtual void Update() = 0;

    /// Remembers the channel to join next and who the player is there; an empty name changes nothing.
    virtual void PrepareChannel(const std::string& channelName, uint64_t uid) = 0;

    /// Joins the prepared channel, logging in where the service wants it.
    virtual void JoinChannel(bool speak, bool listen) = 0;

    /// Leaves the channel, and logs out where the service has a login.
    virtual void LeaveChannel() = 0;

    /// Leaves at once and forgets whatever was still waiting to be done.
    virtual void ClearChannel() { LeaveChannel(); }

    /// Switches the player's microphone.
    virtual void EnableLocalAudio(bool enable) = 0;

    /// Switches the voices of the others.
    virtual void EnableRemoteAudio(bool enable) = 0;

    /// How loud the others are, from 0 to 1.
    virtual void SetVoiceVolume(float volume) = 0;

    /// Above 0 while the player speaks.
    virtual float GetSpeakEnergy() = 0;

    /// Above 0 while somebody else speaks.
    virtual float GetListenEnergy() = 0;

    /// Restarts the connection to the service.
    virtual void ReLogin() = 0;
};

} // namespace brigade
