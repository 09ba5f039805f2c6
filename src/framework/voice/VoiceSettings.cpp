#include "framework/voice/VoiceSettings.h"

#include "framework/ClientServices.h"

namespace brigade
{

VoiceSettings VoiceSettings::Read()
{
    auto& client = ClientServices::Instance();
    return {client.LocalConfig("voice_server"), client.LocalConfig("voice_domain"),
            client.LocalConfig("voice_token_issuer"), client.LocalConfig("voice_token_key"),
            client.LocalConfig("voice_app_id")};
}

} // namespace brigade
