/*
 * Indexes the station and utensil tables by type number, so that a lookup need not scan the rows;
 * TableCache hands out the index, which RowsByKind fills when constructed.
 */
#include "battle/kitchen/StationUtensilData.h"

#include "battle/tables/TableCache.h"
#include "config/DataManager.h"
#include "core/OrderedMap.h"

#include "battleinfo.pb.h"

namespace brigade
{

namespace
{

template <class Row>
class RowsByKind
{
public:
    RowsByKind()
    {
        // Stores addresses, not copies, so an index is usable only while DataManager's rows stay
        // in place.
        for (const Row& row : DataManager::Instance()->GetIntALL<Row>())
            mRows.Add(row.type(), &row);
    }

    const Row* Find(ContainerType type) const
    {
        const Row* const* const row = mRows.Find(static_cast<int>(type));
        return row ? *row : nullptr;
    }

private:
    OrderedMap<int, const Row*> mRows;
};

} // namespace

const RES::PB_Station* StationUtensilData::GetStation(ContainerType type)
{
    return TableCache<RowsByKind<RES::PB_Station>>::Get().Find(type);
}

const RES::PB_KitchenUtensil* StationUtensilData::GetUtensil(ContainerType type)
{
    return TableCache<RowsByKind<RES::PB_KitchenUtensil>>::Get().Find(type);
}

} // namespace brigade
