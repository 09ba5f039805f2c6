#pragma once

#include "battle/kitchen/ConveyAction.h"
#include "battle/kitchen/Station.h"

namespace brigade
{

/// One square of a conveyor belt. It carries one thing at a time, and every team may use it.
class StationConvey final : public Station
{
public:
    StationConvey() : Station(ContainerType::Convey, InteractiveAuthority::All) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void Update(FP deltaTime) override;
    void PutContent(AbstractMoveable* content, int handler, bool top) override;
    void PutMoveContent(AbstractMoveable* content, int handler) override;
    void TakeContent(AbstractMoveable* content, int handler) override;

    /// The station that the belt runs into, or null.
    Station* GetNextStation() const { return StationInFront(); }

private:
    ConveyAction mConveyAction;
};

} // namespace brigade
