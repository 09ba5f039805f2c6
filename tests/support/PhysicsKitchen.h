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
    static constexpr int StationsInRow = 12, Rows = 10, Chefs = 8, Items = 20;

    /// Several floors lie side by side.
    explicit PhysicsKitchen(int floors = 1)
    {
        for (int floor = 0; floor < floors; ++floor)
            AddFloor(floor * 20);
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
            station->SetPosition(station->Position() - FPVector(0, 0, FP::EN1)); // its damping swallows any velocity
        PhysicsBattle::Step();
        ++mSteps;
    }

private:
    void AddFloor(FP left)
    {
        AddGround({left + FP::Ratio(11, 2), FP::Ratio(15, 2)}, 18, 22);
        AddFixed({left - 3, FP::Ratio(15, 2)}, 1, 22);
        AddFixed({left + 14, FP::Ratio(15, 2)}, 1, 22);
        AddFixed({left + FP::Ratio(11, 2), -3}, 18, 1);
        AddFixed({left + FP::Ratio(11, 2), 18}, 18, 1);

        // Three rows stand back to back, then comes an aisle.
        const auto aisle = [](int number) { return 5 * (number % 3) + FP::Ratio(7, 2); };
        for (int row = 0; row < Rows; ++row)
            for (int i = 0; i < StationsInRow; ++i)
                AddFixed({left + i, row + 2 * (row / 3)});
        for (int i = 0; i < Items; ++i)
            AddItem({left + (i * 7) % 12, aisle(i) + FP::Ratio(i < 12 ? 7 : -7, 10)});
        mCarried.push_back(&AddCarriedStation({left - 1, FP::Ratio(-195, 100)}));
        for (int i = 0; i < Chefs; ++i)
            mChefs.push_back(&AddChef({left + (i * 5) % 12, aisle(i)}));
        mVelocities.resize(mChefs.size());
    }

    size_t mSteps = 0;
    uint32_t mRandom = 1;
    std::vector<PhysicsDummy*> mChefs, mCarried;
    std::vector<FPVector2> mVelocities;
};

} // namespace brigade
