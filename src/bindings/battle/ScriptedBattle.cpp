/*
 * Carries the battle's calls about skills, missiles and stage buffs over to the script table
 * LuaSkillManager, and wraps the tables that come back as ISkill and IMissile. Each call looks the
 * table up anew through SkillScripts. Calls that drive the battle use Call and run as part of the
 * simulation where that is allowed; Rebuild and AllMissile use Ask and stay in their caller's
 * scope.
 */
#include "bindings/battle/ScriptedBattle.h"

#include "battle/entities/AbstractMoveable.h"
#include "battle/ports/ISkill.h"
#include "bindings/battle/BattleObjects.h"
#include "bindings/battle/ScriptedObject.h"
#include "frontend/lua/LuaManager.h"

namespace brigade
{
namespace
{

// The methods an onlooker may use, such as check_release_condition and _read_prop, go through Ask;
// those that change the skill go through Call.
class ScriptedSkill final : public ISkill, public ScriptedObject
{
public:
    using ScriptedObject::ScriptedObject;

    void init() override { Call("init"); }
    void reset() override { Call("reset"); }
    bool check_release_condition(bool showTips) override { return Ask<bool>("check_release_condition", showTips); }
    // Asking for an optional lets a script method return nothing, which then counts as 0. A failed
    // call gives 0 too.
    int click_down_action() override { return Call<std::optional<int>>("click_down_action").value_or(0); }
    void cancel() override { Call("cancel"); }
    void charge_energy(FP energy) override { Call("charge_energy", energy); }
    std::optional<FP> _read_prop(std::string_view name) override { return Ask<std::optional<FP>>("_read_prop", name); }
    FP _left_cd() const override { return Read<FP>("_left_cd"); }
    FP _curr_charge_point_count() const override { return Read<FP>("_curr_charge_point_count"); }
};

class ScriptedMissile final : public IMissile
{
public:
    // The id is copied because _missile_id returns a view, which needs text that lives as long as
    // this object.
    explicit ScriptedMissile(const ScriptedObject& missile) : mId(missile.Read<std::string>("_missile_id")) {}

    std::string_view _missile_id() const override { return mId; }

private:
    std::string mId;
};

// Without a LuaManager the result wraps an empty table, on which each call does nothing and
// answers a default value.
ScriptedObject SkillScripts()
{
    const LuaManager* const host = LuaManager::Instance();
    return ScriptedObject(host ? host->LuaSkillManager : ScriptTable());
}

} // namespace

// A script gets back the very table it made, not a wrapper around it. Null, or a skill of another
// class, becomes nil.
void ScriptConversion<ISkill*>::Push(lua_State* lua, const ISkill* skill)
{
    if (const auto* const scripted = dynamic_cast<const ScriptedSkill*>(skill))
        scripted->Table().Push(lua);
    else
        lua_pushnil(lua);
}

void ScriptedBattle::Init()
{
    SkillScripts().Call("Init");
}

void ScriptedBattle::Rebuild()
{
    SkillScripts().Ask("Rebuild");
}

void ScriptedBattle::AllMissile(std::vector<IMissile*>& missiles)
{
    // Destroys the wrappers of the previous answer, so pointers from an earlier call must not be
    // used any more.
    mMissiles.clear();
    // Appends to the caller's list without clearing it. The pointers stay owned by mMissiles and
    // hold until the next AllMissile or Reset.
    for (const ScriptTable& missile : SkillScripts().Ask<std::vector<ScriptTable>>("AllMissile"))
        missiles.push_back(mMissiles.emplace_back(std::make_unique<ScriptedMissile>(ScriptedObject(missile))).get());
}

void ScriptedBattle::Update(FP deltaTime)
{
    SkillScripts().Call("Update", deltaTime);
}

std::shared_ptr<ISkill> ScriptedBattle::GenerateSkill(AbstractMoveable* moveable, int skillId)
{
    const auto skill = SkillScripts().Call<ScriptTable>("GenerateSkill", moveable, skillId);
    // A script that returns nil or fails leaves the table empty, and the battle then gets no
    // skill.
    return skill ? std::make_shared<ScriptedSkill>(skill) : nullptr;
}

void ScriptedBattle::GenerateRandomEventMissile(std::string_view missileKey, FPVector start, FPVector direction,
                                                FPVector target)
{
    SkillScripts().Call("GenerateRandomEventMissile", missileKey, start, direction, target);
}

void ScriptedBattle::CreateStageState(std::string_view buffKey, PropertyData* propertyData)
{
    SkillScripts().Call("CreateStageState", buffKey, propertyData);
}

void ScriptedBattle::Reset()
{
    SkillScripts().Call("Reset");
    // Runs even if the script's Reset fails, because Call logs the error and does not throw.
    mMissiles.clear();
}

} // namespace brigade
