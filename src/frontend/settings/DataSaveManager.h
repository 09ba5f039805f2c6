#pragma once

#include "fixedpoint/EngineVectors.h"

#include <vector>

namespace brigade
{

/// Keeps the player's own layout of the battle controls on the device. Only the layout kind 0 is stored. Its positions
/// are those of the joystick, the interaction and skill buttons, the buffs, the earpiece, the microphone and the quick
/// chat.
class DataSaveManager
{
public:
    /// Reads the file, if there is one. A damaged frame is logged and skipped.
    static void ReadLocalDataCache();

    /// Reads the file; the end then replaces it, and does nothing without a beginning.
    static void BeginSavePlayerDataCache();
    static void EndSavePlayerDataCache();

    /// Stores the positions, to a tenth of a unit, in place of all others.
    static void CachePlayerDataControlPos(int kind, const std::vector<Vector2>& positions);
    static void ResetPlayerDataControlPos(int kind) { CachePlayerDataControlPos(kind, {}); }

    /// The seven positions: the stored ones, else the defaults for the screen's proportions.
    static std::vector<Vector2> GetVector2s(int kind);

    // No kind of layout has such values.
    static int GetInt(int /*kind*/) { return 0; }
    static Vector2 GetVector2(int /*kind*/) { return {}; }
};

} // namespace brigade
