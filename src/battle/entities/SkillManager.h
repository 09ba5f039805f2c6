#pragma once

#include "battle/ports/ILuaSkillManager.h"
#include "core/Singleton.h"

namespace brigade
{

/// The battle's entry to the skills, which scripts implement.
class SkillManager : public Singleton<SkillManager>
{
public:
    void Initialize() { ILuaSkillManager::Instance().Init(); }
    void Clear() override { ILuaSkillManager::Instance().Reset(); }
    /// One step, in milliseconds.
    void Update(FP deltaTime) { ILuaSkillManager::Instance().Update(deltaTime); }
    /// The skill of a chef or an NPC; null when there is none.
    std::shared_ptr<ISkill> GetPlayerSkill(AbstractMoveable* moveable, int skillId)
    {
        return ILuaSkillManager::Instance().GenerateSkill(moveable, skillId);
    }
};

} // namespace brigade
