#pragma once

#include "tutorial/hints/GuideArrow.h"
#include "tutorial/hints/WeakGuideBase.h"

namespace brigade
{

class Order;
class Player;
class Station;

/// Points at the next useful object when the local chef has been idle for three seconds; and all the time once nobody
/// has served for fifteen.
class WeakGuideCooking : public WeakGuideBase
{
public:
    WeakGuideCooking();

    void Clear() override;
    void ShowGuide(bool show) override;
    const GuideArrow& Arrow() const { return mArrow; }

private:
    void AddListener() override;
    void OnEnable() override;
    void OnDisable() override;

    void OnPlayerStartWork(int guid, int /*state*/) { CheckLogic(guid); }
    void OnPlayerFinishOrder(Order*, Station*, int score, Player*);

    /// After an operation of a chef, or the start or end of its work.
    void CheckLogic(int guid);
    void WaitForOperation();
    void WaitForOrder();

    bool mIsContinuedGuide = false; ///< the arrow is aimed anew after every operation
    GuideArrow mArrow;
    DelayedCall mOptTimer;
    DelayedCall mOrderTimer;
};

} // namespace brigade
