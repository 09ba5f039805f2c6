#pragma once

#include "battle/kitchen/StationType.h"

#include <memory>

namespace brigade
{

class MonoStation;

/// A new view of the class that shows a kind of station. Null for kinds that have none; an unknown one is logged.
std::unique_ptr<MonoStation> NewStationView(StationType type);

} // namespace brigade
