#pragma once

#include "battle/entities/BattlePool.h"
#include "battle/entities/CustomMoveable.h"
#include "battle/entities/MoveableManager.h"
#include "battle/properties/PropertyData.h"
#include "support/FixedPoint.h"
#include "support/battle/Kitchen.h"
#include "support/battle/StageProbes.h"
#include "support/battle/TracedBy.h"

#include <fmt/core.h>
#include <gmock/gmock.h>

namespace brigade
{

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Calls = HeardNumbers::Calls;
using ChefIs = PlayerStateType;

inline MoveableManager& Registry()
{
    return *MoveableManager::Instance();
}

/// The trace arguments that an action logs, in order. It must not run a step.
template <class Action>
std::vector<int64_t> ArgumentsTracedBy(const Action& action)
{
    const std::vector<int64_t>& arguments = EvolutionManager::CurrLogTrackFrame()->args;
    const auto before = std::ssize(arguments);
    action();
    return {arguments.begin() + before, arguments.end()};
}

/// The numbers of the view events that an action traces, in order.
template <class Action>
std::vector<int64_t> EventsTracedBy(const Action& action)
{
    std::vector<int64_t> events = ArgumentsTracedBy(action);
    std::erase_if(events, [](int64_t argument) { return argument <= 60000 || argument >= 70000; });
    return events;
}

/// Gives a property that value, whatever its formula adds.
inline void Pin(AbstractMoveable& owner, CPropType id, FP value)
{
    owner.Data()->AddPropOpValue(id, PropOPType::D, value - owner.Data()->GetPropertyValue(id));
}

inline CustomMoveable& NewToken(Team team = Team::NoTeam)
{
    return *CustomFactory::Get(0, team);
}

/// A container without rules of its own: it takes anything and goes anywhere.
class Crate : public AbstractContainer
{
public:
    Crate() : AbstractContainer(ContainerType::NoType) {}

    static Crate& New(Team team = Team::NoTeam)
    {
        Crate& crate = *BattlePool::Get<Crate>();
        crate.Reset(team);
        Registry().AddContainer(&crate);
        return crate;
    }

    /// Puts the content on top and returns it.
    template <class T>
    T& Hold(T& content)
    {
        PutContent(&content, 0, true);
        return content;
    }

    bool CanPut(AbstractMoveable*, int) override { return true; }
    bool CanPutTo(AbstractContainer*) override { return true; }
    bool TryPutTo(AbstractContainer*, int, bool) override { return false; }
    void PutTo(AbstractContainer* container, int handler) override { container->PutContent(this, handler, true); }

    void Release() override
    {
        AbstractContainer::Release();
        Registry().RemoveContainer(this);
    }
};

} // namespace brigade
