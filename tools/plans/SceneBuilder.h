#pragma once

#include "plans/Plan.h"

#include <string>

namespace brigade
{

/// The model that a stage's scene takes as its "SceneRoot": the floor in the teams' colours, and a node for each
/// object of the plan, where the map's `pathIndex` leads.
std::string BuildSceneRoot(const Plan& plan);

} // namespace brigade
