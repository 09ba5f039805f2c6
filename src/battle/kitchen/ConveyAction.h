#pragma once

#include "fixedpoint/FPVector.h"

#include <functional>
#include <vector>

namespace brigade
{

class AbstractMoveable;
class Station;

enum class ConveyActionType : int
{
    End = 0,    ///< contents travel to the centre, and on over the front edge
    Center = 1, ///< contents stop at the centre
};

/// Moves the contents of a belt or a bin over it, and hands them on to the station in front.
class ConveyAction
{
public:
    using FinishCallback = std::function<void(AbstractMoveable*)>;

    /// The callback, which may be empty, hears of a content that has come to rest at the centre or was handed on.
    void Reset(Station* owner, ConveyActionType type, FinishCallback finishCallback);
    void Clear();
    void Update(FP deltaTime);

    /// For a content that was put down by hand: it starts from the centre.
    void StartMoveToEnd(AbstractMoveable* content);
    /// For a content that comes over the edge: it starts from where it is, in the next step.
    void StartMoveToCenter(AbstractMoveable* content);
    /// Stops moving a content.
    void TakeContent(AbstractMoveable* content);

private:
    void MoveToEnd(FP deltaTime, FPVector ownerOffset);
    void MoveToCenter(FP deltaTime, FPVector ownerOffset);
    void HandOn(AbstractMoveable* content, Station* next);
    void WaitAtEdge(AbstractMoveable* content, FPVector direction);

    Station* mOwner = nullptr;
    ConveyActionType mActionType = ConveyActionType::End;
    FinishCallback mFinishCallback;
    std::vector<AbstractMoveable*> mMoveCenterList;
    std::vector<AbstractMoveable*> mMoveEndList;
    FPVector mPrePosition; ///< where the owner was a step ago; it may ride a mover
};

} // namespace brigade
