#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// The interface of the first voice-chat service's client library. A build that has the library implements these classes
// and plugs a VoiceClientFactory in. All calls and callbacks run on the main thread. A callback may stop listening, and
// delete the session, before it returns.

namespace brigade
{

/// Who or what the service knows under a name of the game's.
struct VoiceIdentity
{
    std::string issuer;
    std::string name;
    std::string domain;
};

/// Signs access tokens: the key and how long a token lives.
struct VoiceTokenTerms
{
    std::string key;
    std::chrono::seconds lifetime;
};

/// Somebody in a channel.
struct VoiceParticipant
{
    bool isSelf = false;
    bool speechDetected = false;
};

/// The completion callback of an asynchronous call; the error is empty on success.
using VoiceCompletion = std::function<void(const std::string& error)>;

/// Called with the name of a session's property that changed.
using VoicePropertyListener = std::function<void(std::string_view property)>;

/// The player's place in one channel.
class VoiceChannelSession
{
public:
    /// Disconnected, connecting, connected, disconnecting.
    enum AudioState : int
    {
        Disconnected,
        Connecting,
        Connected,
        Disconnecting
    };

    virtual ~VoiceChannelSession() = default;
    virtual int State() const = 0;
    virtual std::string Name() const = 0;
    virtual std::vector<VoiceParticipant> Participants() const = 0;

    /// Sets the callback for property changes ("AudioState" and others); an empty function removes it.
    virtual void Watch(VoicePropertyListener listener) = 0;

    /// Joins with sound, without text, and speaks into this channel from then on.
    virtual void BeginConnect(const VoiceTokenTerms& token, VoiceCompletion done) = 0;
    virtual void Disconnect() = 0;
};

/// The player's login at the service.
class VoiceLoginSession
{
public:
    /// Logged out, logged in, logging in, logging out.
    enum LoginState : int
    {
        LoggedOut,
        LoggedIn,
        LoggingIn,
        LoggingOut
    };

    virtual ~VoiceLoginSession() = default;
    virtual int State() const = 0;

    /// Sets the callback for property changes ("State" and others); an empty function removes it.
    virtual void Watch(VoicePropertyListener listener) = 0;
    virtual void BeginLogin(const std::string& server, const VoiceTokenTerms& token, VoiceCompletion done) = 0;
    virtual void Logout() = 0;

    /// The session of a channel, created when there is none; it lives until it is deleted.
    virtual VoiceChannelSession& ChannelSession(const VoiceIdentity& channel) = 0;
    virtual void DeleteChannelSession(VoiceChannelSession& session) = 0;
};

/// The microphones or the loudspeakers that the service can use.
class VoiceDevices
{
public:
    virtual ~VoiceDevices() = default;
    virtual void SetMuted(bool muted) = 0;
    virtual bool Muted() const = 0;
    virtual std::vector<std::string> Available() const = 0;
    virtual std::string Active() const = 0;
    virtual void BeginSetActive(const std::string& name) = 0;
    virtual void BeginRefresh(std::function<void()> done) = 0;

    /// Louder or softer than recorded, from -50 to 50.
    virtual void SetVolumeAdjustment(int adjustment) = 0;
};

/// The service's client. Nothing of it calls back once it is gone.
class VoiceClient
{
public:
    virtual ~VoiceClient() = default;
    virtual VoiceLoginSession& LoginSession(const VoiceIdentity& account) = 0;
    virtual VoiceDevices& InputDevices() = 0;
    virtual VoiceDevices& OutputDevices() = 0;
};

} // namespace brigade
