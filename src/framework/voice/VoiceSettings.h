#pragma once

#include <string>

namespace brigade
{

/// The game's accounts at the voice-chat services, from the local configuration. A service whose settings are missing
/// is off.
struct VoiceSettings
{
    std::string server;      ///< "voice_server": where the first service takes logins
    std::string domain;      ///< "voice_domain": where it keeps accounts and channels
    std::string tokenIssuer; ///< "voice_token_issuer": the game's name at the first service
    std::string tokenKey;    ///< "voice_token_key": signs access tokens
    std::string appId;       ///< "voice_app_id": the game's id at the second service

    /// Reads them through the client's configuration.
    static VoiceSettings Read();
};

} // namespace brigade
