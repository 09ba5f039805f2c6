/*
 * Looks up the model row for a mix of elements in a container, takes that model from the pool, and
 * gives both to a new view or to an existing one. Get and Rebind share the lookup and differ in
 * what a failure means: null for the first, an unchanged view for the second.
 */
#include "view/factories/MonoFoodFactory.h"

#include "battle/entities/food/ElementData.h"
#include "core/Debugger.h"
#include "view/factories/ViewBinding.h"
#include "view/food/MonoFood.h"
#include <element.pb.h>
#include <fmt/format.h>

namespace brigade
{

namespace
{

// A mix without a row yields an empty model silently; the error is logged just when a row names a
// model that cannot be had.
PooledObject TakeFoodModel(const RES::PB_ElementsModel* row, std::span<const int> elementIds, ContainerType type)
{
    PooledObject model = row ? PooledObject(row->model_path()) : PooledObject();
    if (row && !model)
        Debugger::LogError("Food Res:[{0}][{1}] not exist.", fmt::format("{}", fmt::join(elementIds, ", ")),
                           static_cast<int>(type));
    return model;
}

} // namespace

std::unique_ptr<MonoFood> MonoFoodFactory::Get(int guid, Team team, std::span<const int> elementIds, ContainerType type)
{
    const RES::PB_ElementsModel* const row = ElementData::GetElementsModel(elementIds, type);
    PooledObject model = TakeFoodModel(row, elementIds, type);
    if (!model)
        return nullptr;

    auto view = std::make_unique<MonoFood>();
    // A model exists only if there was a row, so row is not null here.
    view->Reset(*row);
    return ViewBinding::Bind(std::move(view), guid, team, std::move(model));
}

void MonoFoodFactory::Rebind(MonoFood& view, std::span<const int> elementIds, ContainerType type)
{
    const RES::PB_ElementsModel* const row = ElementData::GetElementsModel(elementIds, type);
    if (PooledObject model = TakeFoodModel(row, elementIds, type))
    {
        view.Reset(*row);
        // Release gives the model up to the view; otherwise it would return to the pool at the end
        // of this block.
        view.MonoRebind(*model.Release());
    }
}

} // namespace brigade
