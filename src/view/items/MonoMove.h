#pragma once

#include "view/items/MonoItem.h"

namespace brigade
{

/// The view of an item that travels, such as a platform.
class MonoMove : public MonoItem
{
public:
    void PredictionReset() override;
    void PredictionClear() override;

    /// It has started or stopped.
    virtual void OnItemMoving(bool /*move*/) {}
};

} // namespace brigade
