#pragma once

#include "battle/types/CPropType.h"
#include "battle/types/FightMode.h"

#include <string_view>
#include <vector>

namespace brigade
{

class DataCustomerRace;
class DataEndless;
class DataFormula;
class DataMoveObjectConfig;
class DataMoveObjectTrigger;
class DataPVE;
class DataSchool;
class DataSlotMachine;
struct DataProp;

/// The wrappers of the battle's table rows, by key. A wrapper is built when it is first asked for and lives as long as
/// its generation of tables. A missing key gives null and no log line; a malformed row gives null and one line.
class BattleTables
{
public:
    /// The order rules of a stage.
    static const DataFormula* GetDataFormula(int id);

    /// The same as a fight mode wraps them; throws std::invalid_argument for a mode that does not exist.
    static const DataFormula* GetDataFormula(int id, FightMode mode);

    /// A mode's row together with the order row of the same key; null when either is missing.
    static const DataCustomerRace* GetDataCustomerRace(int id);
    static const DataEndless* GetDataEndless(int id);
    static const DataPVE* GetDataPve(int id);
    static const DataSlotMachine* GetDataSlotMachine(int id);
    static const DataSchool* GetDataSchool(int id);

    /// The definition of a property.
    static const DataProp* GetDataPropByType(CPropType type);

    /// The first timetable for a stage's mover of that name.
    static const DataMoveObjectConfig* GetMoveObjectConfigByIdAndName(int battleInfoId, std::string_view name);

    /// The trigger rows for a stage's mover of that name, in table order.
    static std::vector<const DataMoveObjectTrigger*> GetMoveObjectTriggers(int battleInfoId, std::string_view name);
};

} // namespace brigade
