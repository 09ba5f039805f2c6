#pragma once

#include "fixedpoint/FPVector.h"

namespace brigade
{

class AbstractMoveable;

/// Brings a walker back that stands beside every region and platform that the path finder knows: in a gap that a table
/// or a train has left, or on a raft. From there no way leads anywhere.
class StrayedWalker
{
public:
    /// True while it walks back, which begins after two seconds. Nobody else may steer then.
    bool Update(AbstractMoveable& walker, int step);
    /// Ends a walk back, if there is one.
    void Stop(AbstractMoveable& walker);

private:
    /// How long the walker has stayed at a place.
    struct Stay
    {
        /// Begins anew when it has moved.
        int Steps(FPVector position, int step);

        FPVector place;
        int since = 0; ///< the step in which it came there
    };

    Stay mRest;
    Stay mHoldUp; ///< on the way back
    bool mIsReturning = false;
    bool mIsHeldUp = false;
};

} // namespace brigade
