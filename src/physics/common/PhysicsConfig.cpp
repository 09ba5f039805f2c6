/*
 * Builds the matrix of colliding layers from a text asset, line by line. The asset replaces the
 * kitchen's matrix as a whole: one malformed line is logged and discards everything read before
 * it.
 */
#include "physics/common/PhysicsConfig.h"

#include "config/ConfigSource.h"
#include "core/Debugger.h"

#include <sstream>

namespace brigade
{

namespace
{

/// Reads "4: 1 4 32"; false when the line says anything else.
bool ReadLayer(const std::string& line, PhysicsLayerConfig& config)
{
    // Exactly one bit may be set: 4 passes, 0 and 6 don't.
    const auto isLayer = [](int32_t value) { return std::has_single_bit(static_cast<uint32_t>(value)); };
    std::istringstream words(line);
    int32_t layer = 0;
    if (!(words >> layer) || !isLayer(layer) || words.get() != ':')
        return false;
    // The pair is set in the loop's step, so only after the body has accepted the number. A line
    // may end right after the colon.
    for (int32_t other = 0; !(words >> std::ws).eof(); config.SetCollision(layer, other, true))
        if (!(words >> other) || !isLayer(other))
            return false;
    return true;
}

} // namespace

PhysicsLayerConfig PhysicsConfig::Load()
{
    const auto text = ConfigSource::ReadResource(PhysicsLayerSetting);
    if (!text)
        return PhysicsLayerConfig::Kitchen();

    // Starts with every collision off; a pair named in either layer's line is on for both.
    PhysicsLayerConfig config;
    std::istringstream lines(*text);
    // Skipping white space first also drops blank lines.
    for (std::string line; std::getline(lines >> std::ws, line);)
        if (!ReadLayer(line, config))
        {
            Debugger::LogError("Malformed layer matrix: {0}", line);
            return PhysicsLayerConfig::Kitchen();
        }
    return config;
}

} // namespace brigade
