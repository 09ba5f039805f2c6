#pragma once

#include "battle/map/bodies/PhysicsData.h"

#include <memory>

namespace brigade
{

/// The add-ons of one body, at most one of a kind, in the order in which they were attached and are told.
class PhysicsDataGroup
{
public:
    /// False, and the add-on is dropped, when there is one of its kind.
    bool AddData(std::unique_ptr<PhysicsData> data)
    {
        if (GetPhysicsData(data->ID()))
            return false;
        mDataList.push_back(std::move(data));
        return true;
    }

    PhysicsData* GetPhysicsData(PhysicsDataID id) const
    {
        for (const auto& data : mDataList)
            if (data->ID() == id)
                return data.get();
        return nullptr;
    }

    void RemovePhysicsData(PhysicsDataID id)
    {
        std::erase_if(mDataList, [id](const auto& data) { return data->ID() == id; });
    }

    void RemoveAll() { mDataList.clear(); }
    bool IsEmpty() const { return mDataList.empty(); }

    /// Calls a method of every add-on.
    template <class... Arguments>
    void Tell(void (PhysicsData::*method)(Arguments...), Arguments... arguments)
    {
        // By index, since a death may destroy the body and empty the list.
        for (size_t i = 0; i < mDataList.size(); ++i)
            (*mDataList[i].*method)(arguments...);
    }

private:
    std::vector<std::unique_ptr<PhysicsData>> mDataList;
};

} // namespace brigade
