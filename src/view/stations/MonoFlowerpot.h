#pragma once

#include "view/stations/MonoStation.h"

namespace brigade
{

/// A pot in which an ingredient grows.
class MonoFlowerpot : public MonoStation
{
public:
    MonoFlowerpot() : MonoStation(ContainerType::Flowerpot) {}

    /// Takes a StationFlowerpot::FlowerpotState.
    virtual void OnChangeState(int state);
};

} // namespace brigade
