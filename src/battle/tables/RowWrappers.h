#pragma once

#include "battle/tables/TableCache.h"
#include "core/Debugger.h"

#include <memory>
#include <stdexcept>
#include <unordered_map>

namespace brigade
{

/// The wrappers of one table's rows, by key: each is built once for a generation of the tables.
template <class Wrapper, class Row>
class RowWrappers
{
public:
    /// Null when the table has no such row, when `build` gives none, or when it refuses the row, which is logged.
    template <class Build>
    static const Wrapper* Find(int key, const Build& build)
    {
        const auto [entry, isNew] = TableCache<RowWrappers>::Get().mWrappers.try_emplace(key);
        if (isNew)
            entry->second = Wrap(key, build);
        return entry->second.get();
    }

    /// The same for a wrapper that is constructed from its row alone.
    static const Wrapper* Find(int key)
    {
        return Find(key, [](const Row& row) { return std::make_unique<Wrapper>(row); });
    }

private:
    template <class Build>
    static std::unique_ptr<Wrapper> Wrap(int key, const Build& build)
    {
        const Row* row = DataManager::Instance()->GetIntALL<Row>().Find(key);
        try
        {
            return row ? build(*row) : nullptr;
        }
        catch (const std::invalid_argument& error)
        {
            Debugger::LogError("Malformed row {0} of {1}: {2}", key, Row::descriptor()->name(), error.what());
            return nullptr;
        }
    }

    std::unordered_map<int, std::unique_ptr<Wrapper>> mWrappers; ///< never walked
};

} // namespace brigade
