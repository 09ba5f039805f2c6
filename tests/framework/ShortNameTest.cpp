/*
 * Checks how ShortName turns the name of an enumeration value into a short one, dropping the name
 * of the enumeration in front, whatever its case and underscores, and joining the remaining words.
 */
#include "framework/ui/ShortName.h"

#include <google/protobuf/descriptor.h>
#include <gtest/gtest.h>

namespace brigade
{

TEST(ShortName, LeavesOutTheNameOfTheEnumeration)
{
    // A value that does not begin with the full type name keeps all its words: COMMON_NONE of
    // CommonOptionType becomes CommonNone. Words in capitals are lowered after the first letter,
    // while GraphicQuality keeps its inner capital.
    constexpr const char* cases[][3] = {
        {"ContainerType", "CONTAINER_TYPE_FOOD_BOX", "FoodBox"},
        {"ContainerType", "CONTAINER_TYPE_Pan", "Pan"},
        {"SettingItemType", "SETTING_ITEM_TYPE_GraphicQuality", "GraphicQuality"},
        {"PropOPType", "PROP_OP_TYPE_B_P", "BP"},
        {"AIContainerType", "AICONTAINER_TYPE_PLATE", "Plate"},
        {"FontAlignment", "FontAlignment_INVALID", "Invalid"},
        {"FontAlignment", "TopLeft", "TopLeft"},
        {"BattleOptionClientType", "LR_SINGLE_HURT_1STAR_RATIO", "LrSingleHurt1StarRatio"},
        {"BattleOptionClientType", "BATTLE_OPTION_CLIENT_TYPE_INIT_BGMVOLUME", "InitBgmvolume"},
        {"CPropType", "CPROP_TYPE_PLAYER_SKILL_ENHANCE_1", "PlayerSkillEnhance1"},
        {"CommonOptionType", "COMMON_NONE", "CommonNone"},
        {"PB_SoundVisibility", "TEAM_1", "Team1"},
        {"GotoType", "none", "None"},
    };
    for (const auto& [type, value, name] : cases)
    {
        const auto* const enumeration =
            google::protobuf::DescriptorPool::generated_pool()->FindEnumTypeByName(std::string("RES.") + type);
        EXPECT_EQ(ShortName(*enumeration->FindValueByName(value)), name);
    }
}

} // namespace brigade
