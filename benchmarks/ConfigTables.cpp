// A table of 10,000 rows: loading it beside a bare parse into the same kind of arena, which may take 1.3 times as long,
// and finding rows by key beside std::unordered_map, which may not be faster.

#include "config/ConfigSource.h"
#include "config/ConfigTable.h"
#include "config/DataManager.h"
#include "support/Plugged.h"

#include "common.pb.h"

#include <algorithm>
#include <benchmark/benchmark.h>
#include <random>
#include <unordered_map>

namespace brigade
{
namespace
{

constexpr int Rows = 10'000;

int Key(int row)
{
    return 10'000'000 + row * 7;
}

/// The resource table as the game has it: ids with gaps, and a path or two.
const std::string& File()
{
    static const std::string bytes = []
    {
        RES::PB_ResArray file;
        for (int i = 0; i < Rows; ++i)
        {
            RES::PB_Res& row = *file.add_items();
            row.set_id_key(Key(i));
            row.set_high_path("character/@chef_" + std::to_string(i) + "/model.prefab");
            if (i % 3 == 0)
                row.set_low_path("character/@chef_" + std::to_string(i) + "/low.prefab");
        }
        return file.SerializeAsString();
    }();
    return bytes;
}

std::vector<int> ShuffledKeys()
{
    std::vector<int> keys(Rows);
    for (int i = 0; i < Rows; ++i)
        keys[i] = Key(i);
    std::shuffle(keys.begin(), keys.end(), std::mt19937());
    return keys;
}

void BareParse(benchmark::State& state)
{
    for (auto _ : state)
    {
        google::protobuf::Arena arena(ConfigTable::ArenaOptionsFor(File().size()));
        auto* const file = google::protobuf::Arena::CreateMessage<RES::PB_ResArray>(&arena);
        benchmark::DoNotOptimize(file->ParseFromString(File()));
    }
}
BENCHMARK(BareParse);

void LoadTable(benchmark::State& state)
{
    const TableEntry entry{"res", "PB_Res"};
    for (auto _ : state)
        benchmark::DoNotOptimize(ConfigTable::Read(entry, File()));
}
BENCHMARK(LoadTable);

void HashMapLookup(benchmark::State& state)
{
    RES::PB_ResArray file;
    file.ParseFromString(File());
    std::unordered_map<int, const RES::PB_Res*> rows;
    for (const RES::PB_Res& row : file.items())
        rows.emplace(row.id_key(), &row);

    const auto keys = ShuffledKeys();
    for (auto _ : state)
        for (const int key : keys)
            benchmark::DoNotOptimize(rows.find(key)->second->id_key());
}
BENCHMARK(HashMapLookup);

void TableLookup(benchmark::State& state)
{
    struct Source : Plugged<ConfigSource>
    {
        std::shared_ptr<const std::string> Read(const std::string&) override
        {
            return std::make_shared<std::string>(File());
        }
    } source;

    const auto keys = ShuffledKeys();
    for (auto _ : state)
        for (const int key : keys)
            benchmark::DoNotOptimize(DataManager::Instance()->Get<RES::PB_Res>(key)->id_key());
}
BENCHMARK(TableLookup);

} // namespace
} // namespace brigade
