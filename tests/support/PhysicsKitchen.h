#pragma once

#include "support/PhysicsBattle.h"

#include <vector>

namespace brigade
{

/// A full kitchen: rows of fixed stations, chefs who run into them and each other, loose items, and a carried station
/// that is pressed against a wall. The golden scene and the benchmark.
class PhysicsKitchen : public PhysicsBattle
{
public:
    static constexpr int BoxesInRow = 12, Rows = 10, Chefs = 8, Items = 20;

    /// Several floors lie side by side. Only the stations in the list are built, if there is one.
    explicit PhysicsKitchen(int floors = 1, const std::vector<bool>* isBuilt = nullptr)
    {
        for (int floor = 0; floor < floors; ++floor)
            AddFloor(floor * 20, isBuilt);
    }

    void Step()
    {
        // Every chef runs for a while, then turns; all directions come from one counter.
        for (size_t i = 0; i < mChefs.size(); ++i)
        {
            if ((mSteps + 7 * i) % 40 == 0)
            {
                mRandom = mRandom * 1664525 + 1013904223;
                const FP heading = static_cast<int>(mRandom >> 8) % 360;
                mVelocities[i] = 5 * FPVector2(FPMath::Cos(heading), FPMath::Sin(heading));
            }
            mChefs[i]->Body()->SetLinearVelocity(mVelocities[i]);
        }
        for (PhysicsDummy* station : mCarried)
            station->Body()->SetLinearVelocity({0, -3});
        PhysicsBattle::Step();
        ++mSteps;
    }

    /// In the order of their numbers.
    std::vector<PhysicsDummy*> Stations;

private:
    void AddFloor(FP left, const std::vector<bool>* isBuilt)
    {
        AddGround({left + 6, 15}, 18, 34);
        AddFixed({left - 3, 15}, 1, 34);
        AddFixed({left + 15, 15}, 1, 34);
        AddFixed({left + 6, -2}, 18, 1);
        AddFixed({left + 6, 32}, 18, 1);
        for (int i = 0; i < BoxesInRow * Rows; ++i, ++mStationNumber)
            if (!isBuilt || (*isBuilt)[mStationNumber])
                Stations.push_back(&AddFixed({left + i % BoxesInRow, 3 * (i / BoxesInRow) + 1}));
        for (int i = 0; i < Items; ++i)
            AddItem({left + (i * 7) % 12, 3 * (i % 10) + FP::Ratio(24, 10)});
        mCarried.push_back(&AddCarriedStation({left - 1, FP::Ratio(-95, 100)}));
        for (int i = 0; i < Chefs; ++i)
            mChefs.push_back(&AddChef({left + (i * 5) % 12, 3 * i + FP::Ratio(25, 10)}));
        mVelocities.resize(mChefs.size());
    }

    size_t mStationNumber = 0;
    size_t mSteps = 0;
    uint32_t mRandom = 1;
    std::vector<PhysicsDummy*> mChefs, mCarried;
    std::vector<FPVector2> mVelocities;
};

} // namespace brigade
