/*
 * Searches the function table from its start and answers a pointer to the first match in the table
 * itself, which InvokeEntity keeps.
 */
#include "tutorial/chart/InterfaceTrans.h"

#include "core/Debugger.h"

#include <algorithm>

namespace brigade
{

const CommonInterface* InterfaceTrans::GetFunction(std::string_view group, std::string_view name)
{
    for (const CommonInterface& function : InterfaceList())
        if (function.Group == group && function.Name == name)
            return &function;

    // The second search only tells an unknown group from an unknown name for the log.
    if (std::ranges::count(InterfaceList(), group, &CommonInterface::Group) == 0)
        Debugger::LogError("Not Found method group: {0}", group);
    else
        Debugger::LogError("Not Found method: {0}", name);
    return nullptr;
}

} // namespace brigade
