/*
 * Gathers the settings of the voice services from the local configuration.
 */
#include "framework/voice/VoiceSettings.h"

#include "framework/ports/ConfigValues.h"

namespace brigade
{

VoiceSettings VoiceSettings::Read()
{
    ConfigValues& config = ConfigValues::Instance();
    // The values are matched by position, so their order counts.
    return {config.LocalConfig("voice_server"), config.LocalConfig("voice_domain"),
            config.LocalConfig("voice_token_issuer"), config.LocalConfig("voice_token_key"),
            config.LocalConfig("voice_app_id")};
}

} // namespace brigade
