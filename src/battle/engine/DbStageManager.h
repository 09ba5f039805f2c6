#pragma once

#include "battle/types/CookingFoodAction.h"
#include "core/OrderedMap.h"
#include "core/Singleton.h"

#include <memory>
#include <span>
#include <vector>

namespace RES
{
class PB_Element;
class PB_ElementsModel;
class PB_ElementsTransform;
} // namespace RES

namespace brigade
{

/// The recipe graph of the stage: the elements that can occur in it, and the cooking actions that turn one into
/// another. It does not change during a battle.
class DbStageManager : public Singleton<DbStageManager>
{
public:
    /// Builds the graph from the orders of a stage; false, and logged, when the stage or its orders have no row.
    bool InitStageData(int battleInfoId, bool isNormal);

    /// The source foods that the stage's orders need, in the order first met.
    std::span<const int> UsefulSourceFoodId() const { return mUsefulSourceFoodIds; }

    /// Every element of those source foods and of garbage, by id.
    const OrderedMap<int, const RES::PB_Element*>& Elements() const { return mElements; }

    /// The models that consist of those elements only, in table order.
    std::span<const RES::PB_ElementsModel* const> ElementModels() const { return mElementModels; }

    /// An element of the stage, or null.
    const RES::PB_Element* GetElement(int id) const;

    /// What an action makes of an element; 0 for nothing.
    int GetNextElementId(int elementId, CookingFoodAction action) const;
    int GetNextElementId(const RES::PB_Element* element, CookingFoodAction action) const;

    /// Whether an action can work an element.
    bool CheckElementAction(int id, CookingFoodAction action) const;

    /// The first action on the way from an element to a later one; NoAction when there is no way.
    CookingFoodAction GetElementAction(int earlier, int later) const;

    /// The same over the whole table, where the last row of each result counts. The later element comes first.
    CookingFoodAction GetInvertElementTransformAction(int from, int to) const;

    /// The transform that produces an element, or null.
    const RES::PB_ElementsTransform* GetElementPreTransform(const RES::PB_Element* element) const;

    /// Whether an action on an element is a step of any way to the later one.
    bool LeadsTo(int earlier, CookingFoodAction action, int later) const;

    /// Whether an action can work an element, or anything that it can become.
    bool CheckElementAndNextCanPutIn(CookingFoodAction type, int id) const;

    /// Forgets the stage.
    void Clear() override;

private:
    struct Transform
    {
        int source;
        CookingFoodAction action;
        int result;
        const RES::PB_ElementsTransform* row;
    };

    void AddSourceFoodsOf(int orderId);
    void CollectElements();
    void CollectModels();
    void CollectTransforms();
    const Transform* FindTransform(int source, CookingFoodAction action) const;
    static const Transform* FindProducer(std::span<const Transform> transforms, int result);
    static CookingFoodAction FirstAction(std::span<const Transform> transforms, int earlier, int later);
    std::span<const int> Descendants(int id) const;

    std::shared_ptr<const void> mTables;
    std::vector<int> mUsefulSourceFoodIds;
    OrderedMap<int, const RES::PB_Element*> mElements;
    std::vector<const RES::PB_ElementsModel*> mElementModels;
    std::vector<Transform> mTransforms;    ///< the stage's, grouped by source element
    std::vector<Transform> mAllTransforms; ///< the whole table, last row first
    mutable std::vector<int> mQueue;       ///< scratch of Descendants
};

} // namespace brigade
