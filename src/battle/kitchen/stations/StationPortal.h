#pragma once

#include "battle/kitchen/Countdowns.h"
#include "battle/kitchen/Station.h"

namespace brigade
{

/// Holds each item for the time that its map record gives, then passes it on. Chefs cannot use portals.
class StationPortal : public Station
{
public:
    explicit StationPortal(ContainerType type) : Station(type, InteractiveAuthority::Not) {}

    void Clear() override;
    void Update(FP deltaTime) override;
    void PutContent(AbstractMoveable* content, int handler, bool top) override;
    void TakeContent(AbstractMoveable* content, int handler) override;

protected:
    /// Where an item whose time is up can go now; null lets it wait.
    virtual Station* Destination() const = 0;

private:
    Countdowns mContentCountDown;
};

/// Takes items from a belt and sends them to the exit with the same station id.
class StationPortalEnter final : public StationPortal
{
public:
    StationPortalEnter() : StationPortal(ContainerType::PortalEnter) {}

    void AfterInit() override;
    void Rebuild2() override;
    void Clear() override;
    void PutContent(AbstractMoveable* content, int handler, bool top) override;
    void TakeContent(AbstractMoveable* content, int handler) override;

protected:
    Station* Destination() const override;
};

/// Puts items on the belt in front as soon as that is free.
class StationPortalExit final : public StationPortal
{
public:
    StationPortalExit() : StationPortal(ContainerType::PortalExit) {}

    void Clear() override;
    void PutContent(AbstractMoveable* content, int handler, bool top) override;
    void TakeContent(AbstractMoveable* content, int handler) override;

protected:
    Station* Destination() const override;
};

} // namespace brigade
