/*
 * Finds battle table rows and returns them as wrappers obtained through RowWrappers. Most lookups
 * go straight by key, while the mover lookups first scan a table for stage and name and then fetch
 * the wrapper by the row's own id. The mode lookups share FindModeRules, which joins two rows of
 * the same key into one wrapper. Callers get plain pointers that they do not own.
 */
#include "battle/tables/BattleTables.h"

#include "battle/stages/FightModeParts.h"
#include "battle/tables/DataFormula.h"
#include "battle/tables/DataMoveObjectConfig.h"
#include "battle/tables/DataMoveObjectTrigger.h"
#include "battle/tables/DataProp.h"
#include "battle/tables/RowWrappers.h"

#include "battle_mode_info.pb.h"
#include "battleinfo.pb.h"
#include "cprop.pb.h"

namespace brigade
{

namespace
{

/// A mode's row, wrapped together with the order row of the same key.
template <class Wrapper, class Row>
const Wrapper* FindModeRules(int id)
{
    const auto build = [id](const Row& row)
    {
        const auto* order = DataManager::Instance()->Get<RES::PB_Order>(id);
        // A mode row without its order row yields no wrapper, so the wrapper's constructor can
        // rely on having both.
        return order ? std::make_unique<Wrapper>(row, *order) : nullptr;
    };
    return RowWrappers<Wrapper, Row>::Find(id, build);
}

} // namespace

const DataFormula* BattleTables::GetDataFormula(int id)
{
    return RowWrappers<DataFormula, RES::PB_Order>::Find(id);
}

const DataFormula* BattleTables::GetDataFormula(int id, FightMode mode)
{
    const FightModeParts* const parts = FightModeParts::Find(mode);
    // An unknown mode throws, whereas a missing row is left to the mode's own rules function to
    // report.
    if (!parts)
        throw std::invalid_argument("Fightmode Error!!!");
    return parts->rules(id);
}

const DataCustomerRace* BattleTables::GetDataCustomerRace(int id)
{
    return FindModeRules<DataCustomerRace, RES::PB_BMCustomer>(id);
}

const DataEndless* BattleTables::GetDataEndless(int id)
{
    return FindModeRules<DataEndless, RES::PB_BMEndless>(id);
}

const DataPVE* BattleTables::GetDataPve(int id)
{
    return FindModeRules<DataPVE, RES::PB_BMPVE>(id);
}

const DataSlotMachine* BattleTables::GetDataSlotMachine(int id)
{
    return FindModeRules<DataSlotMachine, RES::PB_BMSlotMachine>(id);
}

const DataSchool* BattleTables::GetDataSchool(int id)
{
    return FindModeRules<DataSchool, RES::BM_School>(id);
}

const DataProp* BattleTables::GetDataPropByType(CPropType type)
{
    return RowWrappers<DataProp, RES::PB_CProp>::Find(static_cast<int>(type));
}

const DataMoveObjectConfig* BattleTables::GetMoveObjectConfigByIdAndName(int battleInfoId, std::string_view name)
{
    // The first matching row decides. If its wrapper cannot be built the result is null, even if a
    // later row matches as well.
    for (const auto& row : DataManager::Instance()->GetIntALL<RES::PB_MoveObjectConfig>())
        if (row.battle_info_id() == battleInfoId && row.object_name() == name)
            return RowWrappers<DataMoveObjectConfig, RES::PB_MoveObjectConfig>::Find(row.id());
    return nullptr;
}

std::vector<const DataMoveObjectTrigger*> BattleTables::GetMoveObjectTriggers(int battleInfoId, std::string_view name)
{
    std::vector<const DataMoveObjectTrigger*> triggers;
    // Rows whose wrapper is null are skipped, so the list holds no null pointers but can be
    // shorter than the number of matching rows, or empty.
    for (const auto& row : DataManager::Instance()->GetIntALL<RES::PB_MoveObjectTrigger>())
        if (row.battle_info_id() == battleInfoId && row.object_name() == name)
            if (const auto* trigger = RowWrappers<DataMoveObjectTrigger, RES::PB_MoveObjectTrigger>::Find(row.id()))
                triggers.push_back(trigger);
    return triggers;
}

} // namespace brigade
