/*
 * Registers the built-in types and finds types and operations by name, or types by their C++
 * identity. The results point into a deque and a map, whose elements stay in place while more are
 * added.
 */
#include "battle/ai/trees/TreeVocabulary.h"

#include <stdexcept>

namespace brigade
{

// Only types with a maker function count as objects, here FPVector and the lists. TreeStatus must
// be known before any operation that returns nothing is added, because Add gives it that result
// type.
TreeVocabulary::TreeVocabulary()
{
    mTypes.push_back({"int", typeid(int)});
    mTypes.push_back({"bool", typeid(bool), {{"false", 0}, {"true", 1}}});
    mTypes.push_back({"string", typeid(std::string_view)});
    mTypes.push_back({"FPVector", typeid(FPVector), {}, [] { return std::any(FPVector()); }});
    mTypes.push_back({"list<int>", typeid(std::vector<int>), {}, &MakeList<int>});
    AddEnum<TreeStatus>("TreeStatus", {{"Success", static_cast<int>(TreeStatus::Success)},
                                       {"Failure", static_cast<int>(TreeStatus::Failure)},
                                       {"Running", static_cast<int>(TreeStatus::Running)}});
}

const TreeType* TreeVocabulary::FindType(std::string_view name) const
{
    for (const TreeType& type : mTypes)
    {
        if (type.name == name)
            return &type;
    }
    return nullptr;
}

const TreeOperation* TreeVocabulary::FindOperation(std::string_view name) const
{
    const auto found = mOperations.find(name);
    return found == mOperations.end() ? nullptr : &found->second;
}

// Never returns null, so Add can store the address at once.
const TreeType& TreeVocabulary::TypeOf(std::type_index id) const
{
    for (const TreeType& type : mTypes)
    {
        if (type.id == id)
            return type;
    }
    throw std::invalid_argument(std::string("The trees do not know the type ") + id.name());
}

} // namespace brigade
