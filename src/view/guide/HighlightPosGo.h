#pragma once

#include "fixedpoint/FPVector.h"
#include "platform/scene/Transform.h"
#include "view/base/PooledObject.h"

namespace brigade
{

/// A marker on a place of the floor, shown for as long as this lives.
class HighlightPosGo
{
public:
    /// The squared distance below which a position is near.
    static constexpr FP MIN = FP::Ratio(1, 2);

    explicit HighlightPosGo(FPVector position) : mMarker(MarkerId), mPosition(position)
    {
        if (mMarker)
            mMarker->GetTransform().SetPosition(position.GetVector());
    }

    static HighlightPosGo CreateInstance(FPVector position) { return HighlightPosGo(position); }
    void Destroy() { mMarker.Reset(); }
    void Clear() { Destroy(); }

    /// Heights do not count.
    bool IsNear(FPVector position) const
    {
        return FPVector(position.X - mPosition.X, 0, position.Z - mPosition.Z).SquareMagnitude() < MIN;
    }

private:
    static constexpr int MarkerId = 30004009;

    PooledObject mMarker;
    FPVector mPosition;
};

} // namespace brigade
