#pragma once

#include "config/DataManager.h"

#include <memory>
#include <optional>

namespace brigade
{

/// One T for each generation of the tables: indexes and wrappers that are derived from rows. T's default constructor
/// builds it on first use. Like the rows themselves, it stays valid while somebody holds the tables.
template <class T>
class TableCache
{
public:
    static T& Get()
    {
        if (sGeneration.expired()) [[unlikely]]
        {
            const std::shared_ptr<const void> tables = DataManager::Instance()->HoldTables();
            sValue.emplace();
            sGeneration = tables;
        }
        return *sValue;
    }

private:
    static inline std::weak_ptr<const void> sGeneration;
    static inline std::optional<T> sValue;
};

} // namespace brigade
