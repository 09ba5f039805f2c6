/*
 * Takes a pooled model by its id and binds a new view to it, which then owns the model.
 */
#include "view/factories/MonoCustomFactory.h"

#include "view/factories/ViewBinding.h"
#include "view/items/MonoCustomMoveable.h"

namespace brigade
{

std::unique_ptr<MonoCustomMoveable> MonoCustomFactory::Get(int guid, Team team, int resId)
{
    PooledObject model(resId);
    return model ? ViewBinding::Bind(std::make_unique<MonoCustomMoveable>(), guid, team, std::move(model)) : nullptr;
}

} // namespace brigade
