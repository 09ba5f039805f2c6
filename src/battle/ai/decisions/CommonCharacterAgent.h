#pragma once

#include "battle/ai/trees/TreeAgent.h"
#include "battle/types/TalentSkillType.h"

namespace brigade
{

/// The agent through which the game's behaviour trees see and drive one chef or NPC. Its source file lists all that
/// the trees can call; their variables are in ai/trees/data/Agent.fields.
class CommonCharacterAgent : public TreeAgent
{
public:
    /// The skills of the battle's computer chefs, each once. The AI manager empties it.
    static inline std::vector<TalentSkillType> gPlayerSkills;

    /// Decides for the character of that guid. No tree is current yet.
    explicit CommonCharacterAgent(int owner);

    /// The game's trees, parsed when they are first needed.
    static const TreeLibrary& Trees();

    /// Whether the root tree starts new work.
    void SetEnabled(bool enabled);

    /// The chef's skill, and how cleverly it uses that.
    void SetSkill(TalentSkillType skill, int iqLevel);

    /// How many dirty plates, and how many raw foods, the stage tolerates.
    void SetStageThresholds(int dirtyPlates, int sourceFoods);

    /// What the chef is walking to; 0 for nothing.
    void SetGotoTarget(int guid) { Number(mGotoTargetSlot) = guid; }

    /// A field that holds a number, by its name. Throws std::invalid_argument when there is none.
    int& Field(std::string_view name) { return Number(SlotOf(name)); }

private:
    static int SlotOf(std::string_view name);

    int mGotoTargetSlot; ///< written at every step of a walk, so not looked up by name
};

} // namespace brigade
