/*
 * Feeds the physics a layer matrix as text and watches whether a chef can walk through a fixed
 * body. The resource table is put in place before the battle is built, because the battle takes
 * its matrix from the tables it finds. A last run without tables must leave the wall solid.
 */
#include "physics/common/PhysicsConfig.h"

#include "config/ConfigSource.h"
#include "config/DataManager.h"
#include "support/CapturedLog.h"
#include "support/PhysicsBattle.h"

#include "common.pb.h"

#include <gtest/gtest.h>

using namespace brigade;

namespace
{

/// A resource table that names the layer matrix, and that file.
class LayerFile : public ConfigSource
{
public:
    // Cleared here and in the destructor, so that no case reads a table left by another.
    explicit LayerFile(std::string text) : mText(std::move(text)) { DataManager::Instance()->Clear(); }
    ~LayerFile() override { DataManager::Instance()->Clear(); }

    std::shared_ptr<const std::string> Read(const std::string& path) override
    {
        RES::PB_ResArray table;
        table.add_items()->set_id_key(PhysicsConfig::PhysicsLayerSetting);
        table.mutable_items(0)->set_high_path("layers");
        return std::make_shared<std::string>(path == "layers" ? mText : table.SerializeAsString());
    }

private:
    std::string mText;
    // Declared after mText, so the text is still there when the plug is removed.
    ScopedPlug<ConfigSource> mPlug{*this};
};

bool ChefWalksThroughAWall()
{
    PhysicsBattle battle;
    PhysicsDummy& chef = battle.AddChef({0, 0});
    battle.AddFixed({1, 0});
    chef.Body()->SetLinearVelocity({3, 0});
    battle.Step(30);
    return chef.Position().X > 2;
}

} // namespace

TEST(PhysicsConfig, EachBattleTakesTheLayerMatrixOfItsTables)
{
    struct Case
    {
        const char* file;
        bool passes;
        bool isMalformed;
    };
    // The malformed texts also expect a blocked chef: a bad line must not open the walls.
    for (const Case& one : {Case{"4: 4 32\n\n1024: 1\n", true, false}, Case{"1: 2 4", false, false},
                            Case{"4: 3", false, true}, Case{"4 32", false, true}, Case{"4: 32 x", false, true}})
    {
        const CapturedLog log;
        const LayerFile file(one.file);
        EXPECT_EQ(ChefWalksThroughAWall(), one.passes) << one.file;
        EXPECT_EQ(log.Has(LogLevel::Error, "Malformed"), one.isMalformed) << one.file;
    }
    EXPECT_FALSE(ChefWalksThroughAWall()) << "without tables";
}
