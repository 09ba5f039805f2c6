#pragma once

#include "core/Port.h"
#include "fixedpoint/FPVector.h"

#include <memory>
#include <string_view>
#include <vector>

namespace brigade
{

class AbstractMoveable;
class IMissile;
class ISkill;
class PropertyData;

/// The scripts' skill system, which runs inside the step. By default there are no skills, missiles or stage buffs.
class ILuaSkillManager : public Port<ILuaSkillManager>
{
public:
    /// A battle is being built.
    virtual void Init() {}

    /// Announces what is alive to a new view.
    virtual void Rebuild() {}

    /// Appends the missiles that are alive; they are valid until the next script call.
    virtual void AllMissile(std::vector<IMissile*>& /*missiles*/) {}

    /// One step, in milliseconds.
    virtual void Update(FP /*deltaTime*/) {}

    /// The skill of a chef or NPC; null when there is none.
    virtual std::shared_ptr<ISkill> GenerateSkill(AbstractMoveable* /*moveable*/, int /*skillId*/) { return nullptr; }

    /// Launches the missile of a random event.
    virtual void GenerateRandomEventMissile(std::string_view /*missileKey*/, FPVector /*start*/, FPVector /*direction*/,
                                            FPVector /*target*/)
    {
    }

    /// Puts a stage's buff on a property set.
    virtual void CreateStageState(std::string_view /*buffKey*/, PropertyData* /*propertyData*/) {}

    /// The battle is being cleared.
    virtual void Reset() {}
};

} // namespace brigade
