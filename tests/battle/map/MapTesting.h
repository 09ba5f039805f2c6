/*
 * Shared helpers for the map tests: they build fixed-point vectors and map records from literals,
 * and turn stations into short strings of keys that a failed test can print. Lattice and cells are
 * reached through the one global instance.
 */
#pragma once

#include "battle/entities/MoveableManager.h"
#include "battle/map/LatticeManager.h"
#include "support/FixedPoint.h"
#include "support/battle/Kitchen.h"

#include <gmock/gmock.h>

#include "PB_MapStationData.pb.h"

#include <google/protobuf/text_format.h>

namespace brigade
{

/// Within a thousandth of a place.
MATCHER_P3(IsCloseTo, x, y, z, "")
{
    return std::abs(arg.X.AsDouble() - x) < 1e-3 && std::abs(arg.Y.AsDouble() - y) < 1e-3 &&
           std::abs(arg.Z.AsDouble() - z) < 1e-3;
}

inline FPVector Point(double x, double y, double z)
{
    return {FP::FromDouble(x), FP::FromDouble(y), FP::FromDouble(z)};
}

/// A map record from Protocol Buffers text.
template <class Record>
Record RecordOf(const std::string& text)
{
    // EXPECT is used because ASSERT cannot leave a function that returns a value. After bad text
    // the caller still gets whatever was parsed.
    Record record;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(text, &record)) << text;
    return record;
}

/// The keys of stations, "-" for a null: "T1 - K2".
inline std::string KeysOf(std::span<Station* const> stations)
{
    std::string keys;
    for (const Station* station : stations)
        keys += (keys.empty() ? "" : " ") + (station ? station->Key() : "-");
    return keys;
}

inline std::string KeyOf(const Station* station)
{
    return station ? station->Key() : "-";
}

inline LatticeManager& TheLattice()
{
    return *LatticeManager::Instance();
}

// The cell must lie within the range of the lattice, since a lookup beyond it returns null.
inline Grid& CellAt(int x, int z)
{
    return *TheLattice().GetGridByIndex(x, z);
}

} // namespace brigade
