#pragma once

#include "battle/kitchen/StationType.h"

#include <memory>

namespace brigade
{

class MonoStation;

/// A new view of a kind of station: of its own class, else a MonoStation. Null for walls, groups and unknown kinds, and
/// the latter are logged.
std::unique_ptr<MonoStation> NewStationView(StationType type);

} // namespace brigade
