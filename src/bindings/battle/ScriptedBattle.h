#pragma once

#include "battle/ports/ILuaSkillManager.h"
#include "battle/ports/IMissile.h"

#include <memory>
#include <vector>

namespace brigade
{

/// Hands the battle's skills, missiles and stage buffs to the scripts' "Skill_Manager" while this lives. Without that
/// table there are none.
class ScriptedBattle : ILuaSkillManager
{
private:
    void Init() override;
    void Rebuild() override;
    void AllMissile(std::vector<IMissile*>& missiles) override;
    void Update(FP deltaTime) override;
    std::shared_ptr<ISkill> GenerateSkill(AbstractMoveable* moveable, int skillId) override;
    void GenerateRandomEventMissile(std::string_view missileKey, FPVector start, FPVector direction,
                                    FPVector target) override;
    void CreateStageState(std::string_view buffKey, PropertyData* propertyData) override;
    void Reset() override;

    std::vector<std::unique_ptr<IMissile>> mMissiles; ///< the last answer of AllMissile
    ScopedPlug<ILuaSkillManager> mPlug{*this};
};

} // namespace brigade
