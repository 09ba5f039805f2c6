#pragma once

#include "view/stations/MonoStation.h"

namespace brigade
{

/// A box of one ingredient, which shows a model of it from the first time that it is opened.
class MonoFoodBox final : public MonoStation
{
public:
    MonoFoodBox() : MonoStation(ContainerType::FoodBox) {}

    void MonoClear() override;

    /// `param` is the id of the element.
    void SpecialTakeOut(int handler, int param) override;

private:
    PooledObject _foodSceneObject;
};

} // namespace brigade
