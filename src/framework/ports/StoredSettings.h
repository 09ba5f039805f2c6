#pragma once

#include "core/Port.h"

namespace brigade
{

/// The player's settings that the framework reads.
enum class SettingItem
{
    VolumeMusic = 12,
    VolumeSound = 13,
    VolumeVoice = 14,
    CameraAngle = 27, ///< 0, 1 or 2
    CameraEdge = 28   ///< 1 keeps the camera within the stage
};

/// What the player chose in the settings screen.
class StoredSettings : public Port<StoredSettings>
{
public:
    /// A stored setting; volumes are in thousandths.
    virtual int Setting(SettingItem /*item*/) { return 0; }

    /// A setting that is stored in thousandths.
    float SettingFloat(SettingItem item) { return static_cast<float>(Setting(item)) / 1000.0f; }
};

} // namespace brigade
