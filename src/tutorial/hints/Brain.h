#pragma once

#include "battle/types/ContainerType.h"

#include <vector>

namespace brigade
{

class AbstractContainer;
class AbstractMoveable;
class Food;
class Player;

/// What one hint knows: the foods on a chef's side of the kitchen that are not served yet, and the team's most urgent
/// order that needs no cooker. It holds pointers into the battle, so it lives for one query. "Own" containers are those
/// of the chef's team or of none.
class Brain
{
public:
    explicit Brain(Player& player);

    bool HasOrder() const { return !mOrderElements.empty(); }
    /// Whether every ingredient of the order exists in some form.
    bool CanFinishOrder() const;
    /// Whether every ingredient exists in its finished form.
    bool CanComposeOrder() const;

    // Each of these is 0 when there is none.

    /// The first element of the order that the carried plate lacks.
    int GetFoodNeedPlate() const;
    /// The source of the first element that does not exist yet in its finished form.
    int GetFoodNeedCut() const;
    /// The first source of which there are too few in any form.
    int GetFoodNeedTake() const;
    static int ConvertToSourceId(int elementId);

    /// Whether a raw food is of use now: the order takes it as it is, or a board is free to cut it on.
    bool CanUseSource(int source) const;
    /// Whether it stands on a customer's table.
    static bool IsServed(AbstractMoveable& object);
    static bool IsOnBoard(const AbstractMoveable& object);

    // Each of these is the nearest one, or null.

    /// One that somebody can take: not in a chef's hands.
    AbstractMoveable* GetFoodEntity(int elementId) const;
    /// Cut food on a board, while no board is free and a table is; first what the order has no use for.
    AbstractMoveable* GetFoodToClear() const;
    /// One with nothing on it, if possible.
    AbstractMoveable* GetFoodBox(int source) const;
    AbstractMoveable* GetAStation(ContainerType type) const;
    AbstractMoveable* GetAStationEmpty(ContainerType type) const;

private:
    /// Notes the food on top of each own container of a type.
    void GetStationsFood(ContainerType type);
    /// Notes the elements of the order.
    void GetCurrentOrder();

    std::vector<AbstractContainer*> OwnContainers(ContainerType type) const;

    template <class T, class Condition>
    AbstractMoveable* GetNearestObject(const std::vector<T*>& candidates, Condition condition) const;

    Player& mPlayer;
    std::vector<Food*> mAllFoods;    ///< with repeats: a food is found through its plate, and through the plate's table
    std::vector<int> mAllElements;   ///< theirs, as far as the order can still use them
    std::vector<int> mOrderElements; ///< empty without an order
};

} // namespace brigade
