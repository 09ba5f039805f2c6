#pragma once

#include "view/stations/MonoStation.h"

namespace brigade
{

/// A deep fryer, into which the basket fits only squarely.
class MonoOil final : public MonoStation
{
public:
    MonoOil() : MonoStation(ContainerType::Oil) {}

    void PutContent(MonoMoveable& content, int handler, bool top) override
    {
        MonoStation::PutContent(content, handler, top);
        content.SetLocalRotation({});
    }
};

} // namespace brigade
