#pragma once

#include "framework/ports/StoredSettings.h"
#include "platform/assets/AssetSource.h"
#include "support/PackedAssets.h"
#include "support/Plugged.h"
#include "support/battle/LocalBattle.h"
#include "support/battle/SampleTables.h"

#include <optional>

namespace brigade
{

/// The sample game's bundles and tables, with the default settings, a clock driven by hand and an empty scene.
class SampleGame : private Plugged<StoredSettings>
{
public:
    explicit SampleGame(TablesOf whose = TablesOf::Tests);
    ~SampleGame() override;

    /// A test may change them before its battle.
    SampleTables& Tables() { return *mTables; }

private:
    int Setting(SettingItem item) override { return item == SettingItem::CameraEdge ? 1 : 0; }

    ConfigSource* const mConfigBefore = ConfigSource::Plug(nullptr);
    AssetSource* const mAssetsBefore = AssetSource::Plug(nullptr);
    PackedAssets mAssets;
    std::optional<SampleTables> mTables;
};

/// A sample stage in its scene, with all views on. It is cleared when this ends; the scene stays.
class ShownBattle : public LocalBattle
{
public:
    /// The views are built after so many steps without them, as for a player who comes back.
    ShownBattle(SampleGame& game, const RoomSetup& setup, int stepsWithoutViews = 0);

    /// Loads the scene again with new views in it, as for a player who comes back. The old ones must have seen a frame.
    void BuildViews();

    /// The setup of the golden battle that robots play.
    static RoomSetup ByRobots(int stage);

    /// Runs so many steps, or fewer when the battle ends, and a frame of the engine after each `stepsPerFrame`.
    void Play(int steps = 1, int stepsPerFrame = 1);
};

} // namespace brigade
