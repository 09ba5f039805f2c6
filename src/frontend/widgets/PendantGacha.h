#pragma once

#include "platform/scene/EngineRandom.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

#include <vector>

namespace brigade
{

/// Deals the toys of the pendant machine to its points at random, each time it is enabled.
class PendantGacha : public Component
{
public:
    std::vector<Handle<Transform>> toyPoints, toys;

protected:
    void Describe(Fields& fields) override
    {
        fields("toyPoints", toyPoints);
        fields("toys", toys);
    }

    void OnEnable() override
    {
        constexpr size_t ToyCount = 10;
        std::vector left(toys.begin(), toys.begin() + std::min(toys.size(), ToyCount));
        for (size_t point = 0; point < toyPoints.size() && !left.empty(); ++point)
        {
            const auto toy = left.begin() + EngineRandom::Range(0, static_cast<int>(left.size()));
            if (*toy)
                (*toy)->SetParent(toyPoints[point].Get(), false);
            left.erase(toy);
        }
    }
};

} // namespace brigade
