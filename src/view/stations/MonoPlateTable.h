/*
 * Stacks the plates anew after each one put down or taken away. The base class has to change the
 * contents first, since a call to Stack before that would arrange the old pile.
 */
#pragma once

#include "view/stations/MonoStation.h"

namespace brigade
{

/// A table on which plates pile up.
class MonoPlateTable : public MonoStation
{
public:
    explicit MonoPlateTable(ContainerType type = ContainerType::PlateTable) : MonoStation(type) {}

    void PutContent(MonoMoveable& content, int handler, bool top) override
    {
        MonoStation::PutContent(content, handler, top);
        AdjustCleanContentsOrder();
    }

    void TakeContent(MonoMoveable& content, int handler) override
    {
        MonoStation::TakeContent(content, handler);
        AdjustCleanContentsOrder();
    }

    void AdjustCleanContentsOrder() { Stack(_contents); }
};

} // namespace brigade
