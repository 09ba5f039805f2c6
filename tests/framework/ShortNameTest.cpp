#include "framework/ShortName.h"

#include <google/protobuf/descriptor.h>
#include <gtest/gtest.h>

namespace brigade
{

TEST(ShortName, LeavesOutTheNameOfTheEnumeration)
{
    constexpr const char* cases[][2] = {
        {"CONTAINER_TYPE_FOOD_BOX", "FoodBox"},
        {"CONTAINER_TYPE_Pan", "Pan"},
        {"SETTING_ITEM_TYPE_GraphicQuality", "GraphicQuality"},
        {"PROP_OP_TYPE_B_P", "BP"},
        {"AICONTAINER_TYPE_PLATE", "Plate"},
        {"FontAlignment_INVALID", "Invalid"},
        {"LR_SINGLE_HURT_1STAR_RATIO", "LrSingleHurt1StarRatio"},
        {"BATTLE_OPTION_CLIENT_TYPE_INIT_BGMVOLUME", "InitBgmvolume"},
        {"CPROP_TYPE_PLAYER_SKILL_ENHANCE_1", "PlayerSkillEnhance1"},
        {"COMMON_NONE", "CommonNone"},
        {"TopLeft", "TopLeft"},
        {"TEAM_1", "Team1"},
        {"none", "None"},
    };
    for (const auto& [value, name] : cases)
    {
        const auto* const known =
            google::protobuf::DescriptorPool::generated_pool()->FindEnumValueByName(std::string("RES.") + value);
        ASSERT_TRUE(known) << value;
        EXPECT_EQ(ShortName(*known), name);
    }
}

} // namespace brigade
