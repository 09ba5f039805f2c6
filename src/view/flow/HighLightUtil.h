#pragma once

#include "fixedpoint/FP.h"
#include "framework/scene/ComponentSingleton.h"
#include <vector>

namespace brigade
{

class Station;

/// How one station scored as the local chef's target.
struct HighLightInfo
{
    int Target = 0; ///< the station's guid
    Handle<SceneObject> SceneObjectTarget;
    float DegreeValue = 0;
    float DegreeWeight = 0;
    float DistanceValue = 0;
    float DistanceWeight = 0;
    float FinalWeight = 0;
};

/// For tuning how the local chef picks a target: holds the two weights, and a list of candidates that a tool may fill.
class HighLightUtil : public SceneComponentSingleton<HighLightUtil>
{
public:
    int DegreeWeight = 20;
    int DistanceWeight = 50;
    std::vector<HighLightInfo> HighLightInfos;

    /// Edits the weights. They reach the local chef only in a battle that no other client computes.
    void SetWeights(int degreeWeight, int distanceWeight);

    void BeginUpdateHighLightInfo() { Clear(); }
    void AddTarget(const Station& target, FP degreeValue, FP degreeWeight, FP distanceValue, FP distanceWeight);
    /// Sorts the candidates by ascending final weight.
    void EndUpdateHighLightInfo();
    void Clear() override { HighLightInfos.clear(); }
};

} // namespace brigade
