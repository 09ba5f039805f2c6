/*
 * Picks the view class for a kind of station in a single switch. Kinds with a look of their own
 * get their own class, the remaining kinds that the battle can make get a plain MonoStation, and
 * the rest get null. The caller owns the result and has to allow for null.
 */
#include "view/stations/StationViews.h"

#include "battle/kitchen/StationFactory.h"
#include "core/Debugger.h"
#include "view/stations/MonoAutoSink.h"
#include "view/stations/MonoBonfire.h"
#include "view/stations/MonoChoppingBoard.h"
#include "view/stations/MonoConvey.h"
#include "view/stations/MonoCustomer.h"
#include "view/stations/MonoDeciduousFlowerpot.h"
#include "view/stations/MonoFishingRod.h"
#include "view/stations/MonoFlowerpot.h"
#include "view/stations/MonoFoodBox.h"
#include "view/stations/MonoHugeFood.h"
#include "view/stations/MonoLuckyCat.h"
#include "view/stations/MonoOil.h"
#include "view/stations/MonoPlateTable.h"
#include "view/stations/MonoSakura.h"
#include "view/stations/MonoSlime.h"
#include "view/stations/MonoSlotMachine.h"
#include "view/stations/MonoSpray.h"

namespace brigade
{

std::unique_ptr<MonoStation> NewStationView(StationType type)
{
    switch (type)
    {
    // These have nothing to show, so null is the expected answer and is not logged, unlike in the
    // default branch.
    case StationType::NoType:
    case StationType::Wall:
    case StationType::StationGroup:
        return nullptr;
    case StationType::Bin:
    {
        // What sinks into a bin moves like what rides a belt.
        auto bin = std::make_unique<MonoStation>(ContainerType::Bin);
        bin->SetConveyor(true);
        return bin;
    }
    // From here on the view's constructor takes no type, as the class brings its own. The names
    // need not agree: SlotMachine leads to a view of ContainerType::FoodSlotMachine.
    case StationType::SlotMachine:
        return std::make_unique<MonoSlotMachine>();
    case StationType::FoodBox:
        return std::make_unique<MonoFoodBox>();
    case StationType::Convey:
        return std::make_unique<MonoConvey>();
    case StationType::ChoppingBoard:
        return std::make_unique<MonoChoppingBoard>();
    case StationType::PlateTable:
        return std::make_unique<MonoPlateTable>();
    case StationType::Sink:
        return std::make_unique<MonoAutoSink>();
    case StationType::CustomerTable:
        return std::make_unique<MonoCustomer>();
    case StationType::Oil:
        return std::make_unique<MonoOil>();
    case StationType::FishingRod:
        return std::make_unique<MonoFishingRod>();
    case StationType::Bonfire:
        return std::make_unique<MonoBonfire>();
    case StationType::Sakura:
        return std::make_unique<MonoSakura>();
    case StationType::HugeFood:
        return std::make_unique<MonoHugeFood>();
    case StationType::Flowerpot:
        return std::make_unique<MonoFlowerpot>();
    case StationType::DeciduousFlowerpot:
        return std::make_unique<MonoDeciduousFlowerpot>();
    case StationType::LuckyCat:
        return std::make_unique<MonoLuckyCat>();
    case StationType::Slime:
        return std::make_unique<MonoSlime>();
    case StationType::Spray:
        return std::make_unique<MonoSpray>();
    default:
        // A kind that StationFactory can make needs no case here unless it has its own class. The
        // cast relies on StationType and ContainerType giving such a kind the same number.
        if (StationFactory::Makes(type))
            return std::make_unique<MonoStation>(static_cast<ContainerType>(type));
        // Reached by a value that neither a case nor the factory knows.
        Debugger::LogError("MonoStation[{0}] is not support.", static_cast<int>(type));
        return nullptr;
    }
}

} // namespace brigade
