#pragma once

#include <cstdint>

namespace brigade
{

// Raw values for each step of a quarter circle (AcosLut: of the way from 0 to 1). Made by tools/TrigTables.cpp.
extern const int64_t SinLut[];
extern const int64_t TanLut[];
extern const int64_t AcosLut[];

} // namespace brigade
