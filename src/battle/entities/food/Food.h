#pragma once

#include "battle/entities/AbstractMoveable.h"
#include "battle/types/ContainerType.h"
#include "battle/types/CookingFoodAction.h"
#include "battle/types/ElementGroup.h"

#include <span>
#include <vector>

namespace RES
{
class PB_Element;
class PB_ElementsModel;
} // namespace RES

namespace brigade
{

class FoodTrack;

/// Anything edible: a set of elements in the form, or model, that it takes in its holder. While the holder works it
/// goes from Idle through Working to Complete and, on stages with fire, through Warning to OverCooked.
class Food : public AbstractMoveable
{
public:
    /// Starts a new life in the given form.
    void Reset(const RES::PB_ElementsModel& db, Team team);
    using AbstractMoveable::Reset;

    /// Takes another form; cooking values and state stay.
    void Rebind(const RES::PB_ElementsModel& db, int handler);

    void Clear() override;
    void ResetPropertyData() override;
    void Rebuild() override;
    void Rebuild2() override;
    void Release() override;
    void Update(FP deltaTime) override;
    void ChangeParent(AbstractContainer* parent) override;
    void UnLinkParent() override;
    bool ChangeWorkingState(KitchenUtensilState state) override;

    // What it is

    /// The current form; null only in the pool.
    const RES::PB_ElementsModel* DBElementModel() const { return mLife.model; }

    /// The ids of the form's elements. Writable, since Order::IsElementsEqual sorts the list that it is given.
    std::vector<int>& ElementIds() { return mElementIds; }
    const std::vector<int>& ElementIds() const { return mElementIds; }

    /// Their rows, none of them null.
    std::span<const RES::PB_Element* const> ElementDbs() const { return mElementDbs; }
    int GetFoodMaterialCount() const { return static_cast<int>(mElementIds.size()); }

    /// Whether it is a single raw ingredient.
    bool IsSourceFood() const;

    /// The group of its first element; logs an error unless it is a source food.
    ElementGroup GetSourceFoodGroup() const;

    /// Whether it is burnt.
    bool CheckGarbage() const { return WorkingState() > KitchenUtensilState::Warning; }

    /// Its history for the statistics. Setting a track binds it to this food.
    FoodTrack* GetFoodTrack() const { return mLife.track; }
    void SetFoodTrack(FoodTrack* track);

    // Cooking

    /// The work done towards completion.
    FP FoodOperationValue() const { return mLife.operationValue; }
    void SetFoodOperationValue(FP value) { mLife.operationValue = value; }

    /// What has built up since completion, towards the warning.
    FP FoodCompleteValue() const { return mLife.completeValue; }
    void SetFoodCompleteValue(FP value) { mLife.completeValue = value; }

    /// What has built up since the warning, towards burning.
    FP FoodWarningValue() const { return mLife.warningValue; }
    void SetFoodWarningValue(FP value) { mLife.warningValue = value; }

    /// The work that its elements need.
    FP FoodCompleteDuration() const { return mLife.completeDuration; }
    void SetFoodCompleteDuration(FP value) { mLife.completeDuration = value; }

    /// Work that it needs on top of that.
    FP ExtraFoodCompleteDuration() const { return mLife.extraDuration; }
    void SetExtraFoodCompleteDuration(FP value) { mLife.extraDuration = value; }

    /// How much longer than usual it keeps before the warning.
    FP FoodCompleteKeeping() const { return mLife.keeping; }
    void SetFoodCompleteKeeping(FP value) { mLife.keeping = value; }

    /// Adds work or heat to the current state, and goes on to the next state at its threshold.
    void AddFoodValue(FP value);

    /// Makes it Idle, with nothing built up.
    void ResetCookingValue();

    /// Turns into its holder's garbage.
    void ReplaceToGarbage();

    /// Percent of the work done; 0 once it is complete.
    FP GetCookProgress() const;

    /// Percent of the warning that has run; 0 in any other state.
    FP GetWarningProgress();

    /// What is left of the warning.
    FP GetWarningCountDown();

    // Transforming

    /// Whether a kind of holder turns it into something else.
    bool CanAction(ContainerType type) const { return GetTransformElementsModelWrap(type) != nullptr; }

    /// The action that a team's kitchen can apply to it, when there is exactly one.
    CookingFoodAction GetOnlyOneCookingAction(Team team) const;

    /// Becomes what a kind of holder turns it into, if anything.
    bool TryFoodTransform(ContainerType type, int handler);

    /// The same with the kind of its own holder.
    bool TryCompleteTransform();

    /// Adds work to the next cut of a complete food, which stays complete. Tells whether that cut is finished.
    bool CutAgain(FP value);

    /// The form that a kind of holder turns it into, or null.
    const RES::PB_ElementsModel* GetTransformElementsModelWrap(ContainerType type) const;

    // Mixing

    /// Absorbs the offered food, or the one that an offered container holds or hands out.
    bool TryMix(AbstractMoveable* content, int handler, bool valid, bool self) override;

    /// Takes the form that an added element gives it, and cooks on.
    void Mix(const RES::PB_ElementsModel& model, int handler);

    /// Makes a food of one element in a container, or mixes the element into a food.
    static bool TryGenContentTo(AbstractMoveable* content, int elementId, int handler, bool valid);

    /// The form that it takes together with more elements in a kind of holder, or null.
    const RES::PB_ElementsModel* GetMixElementsModelWrap(std::span<const int> ids, ContainerType type) const;

    // Moving

    bool CanPutTo(AbstractContainer* container) override;
    bool TryPutTo(AbstractContainer* container, int handler, bool valid) override;
    void PutTo(AbstractContainer* container, int handler) override;
    bool TryExchange(AbstractMoveable* content, int handler, bool valid) override;

private:
    struct Life
    {
        const RES::PB_ElementsModel* model = nullptr;
        FoodTrack* track = nullptr;
        FP operationValue;
        FP completeValue;
        FP warningValue;
        FP completeDuration;
        FP extraDuration;
        FP keeping;
        FP nextCutValue; ///< the work done on the next cut of a complete food
        FP warningShown; ///< the bar that the view was told of last, in percent; 0 for none
    };

    void Bind(const RES::PB_ElementsModel& db);
    void ResetCompleteDuration();
    FP TotalDuration() const { return mLife.completeDuration + mLife.extraDuration; }
    bool MustBeCut() const { return IsSourceFood() && CanAction(ContainerType::ChoppingBoard); }
    bool HasReachedTakeOutState() const;
    FP HolderValue(AppendAttributeType type) { return GetAttribute(type, this); }
    Team HolderTeam() const;

    void AddWork(FP value);
    void AddHeatWhileComplete(FP value);
    void AddHeatWhileWarning(FP value);

    bool HasProgress() const;
    void ShowCookProgress();
    void ShowWarningProgress();
    void ClearCookProgress();

    bool CanAbsorb(Food& other);
    bool TryAbsorb(Food& other, int handler, bool valid);
    void MergeCookingValues(const Food& other, const RES::PB_ElementsModel& model);
    void ChangeStateAfterMix(const RES::PB_ElementsModel& model, KitchenUtensilState onceBegun);
    void CookAgain(const RES::PB_ElementsModel& model);
    bool TryAddElement(int elementId, int handler, bool valid);

    Life mLife;
    std::vector<int> mElementIds;
    std::vector<const RES::PB_Element*> mElementDbs;
};

} // namespace brigade
