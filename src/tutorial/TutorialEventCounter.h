#pragma once

#include "battle/entities/ObjectHandle.h"
#include "events/Subscription.h"

#include <set>
#include <vector>

namespace brigade
{

class Order;
class Player;
class Station;

/// Marks the events that a chart can wait for, until a condition consumes the mark. A mark is a flag, not a count.
class TutorialEventCounter
{
public:
    /// Starts listening, with no order served yet.
    static void Init();
    /// Stops that, and drops the marks.
    static void Clear();

    /// Consumes an event's mark; false when there is none.
    static bool GetEvent(int id) { return sCounter.mEventDict.erase(id) > 0; }
    /// Drops the marks.
    static void ClearEvent() { sCounter.mEventDict.clear(); }

    /// The order that team A served last, or null.
    static Order* PreOrder();

private:
    template <int Id, class... Ignored>
    void Mark(Ignored...)
    {
        mEventDict.insert(Id);
    }

    void OnEndNpcTalk();
    void OnSendFood(Order* order, Station* table, int score, Player* chef);
    void OnPlayerSlotEventEmmit(int chefGuid);

    static TutorialEventCounter sCounter;

    std::set<int> mEventDict; ///< the marks
    ObjectHandle<Order> mPreOrder;
    std::vector<Subscription> mSubscriptions;
};

} // namespace brigade
