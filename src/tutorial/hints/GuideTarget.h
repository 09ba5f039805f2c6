#pragma once

#include "battle/entities/AbstractMoveable.h"

namespace brigade
{

enum class GuideActionType
{
    None,
    Cut,
    Wash,
    Get,
    Serve,
    Cook,
    Put,
    Max
};

/// What a hint points at, and what the chef should do there. It outlives steps, so it keeps the object's guid.
class GuideTarget
{
public:
    /// The object may be null.
    GuideTarget(GuideActionType type, const AbstractMoveable* target, bool isTarget)
        : mGuid(target ? target->GetGuid() : 0), mType(type), mIsTarget(isTarget)
    {
    }

    /// 0 without an object.
    int GetTargetGuid() const { return mGuid; }
    GuideActionType GuideType() const { return mType; }

    /// True for something to pick up or work on, false for a destination or a plain hint.
    bool IsTarget() const { return mIsTarget; }

    /// The resource id of the picture in the arrow's bubble; 0 for none.
    int GetArrowId() const
    {
        constexpr int Knife = 10007103, Sponge = 10007113, Hand = 10007105;
        if (mType == GuideActionType::Cut)
            return Knife;
        if (mType == GuideActionType::Wash)
            return Sponge;
        return mType >= GuideActionType::Get && mType <= GuideActionType::Put ? Hand : 0;
    }

private:
    int mGuid;
    GuideActionType mType;
    bool mIsTarget;
};

} // namespace brigade
