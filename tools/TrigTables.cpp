// Writes the trigonometry tables into the current folder: as C++ source, and as plain numbers whose digests are known.

#include "fixedpoint/TrigTables.h"

#include <cmath>
#include <fstream>
#include <iostream>
#include <string>
#include <vector>

using namespace brigade;

namespace
{

// A quarter turn is split into this many steps. Both ends have an entry, so a table holds 205887
// numbers.
constexpr int LastStep = 205886;

double Angle(int step)
{
    return step * M_PI * 0.5 / LastStep;
}

// Converts to fixed point with 32 fractional bits: 0.5 becomes 0x80000000. The cast cuts off what
// is left rather than rounding it.
int64_t Raw(double value)
{
    return static_cast<int64_t>(value * 0x1p32);
}

// Fills a table by calling value for each step from 0 to LastStep, and writes it to name.bin as
// bare 8-byte integers in the byte order of the machine, without a header.
template <class Function>
std::vector<int64_t> GenerateTable(const std::string& name, Function value)
{
    std::vector<int64_t> table;
    for (int step = 0; step <= LastStep; ++step)
        table.push_back(value(step));

    std::ofstream numbers(name + ".bin", std::ios::binary);
    numbers.write(reinterpret_cast<const char*>(table.data()), static_cast<std::streamsize>(table.size() * 8));
    return table;
}

void WriteSource(const std::string& name, const std::vector<int64_t>& table)
{
    std::ofstream source(name + ".cpp");
    source << "#include \"fixedpoint/TrigTables.h\"\n\nconst int64_t brigade::" << name << "[] = {" << std::hex;
    for (size_t i = 0; i < table.size(); ++i)
        source << (i % 8 == 0 ? "\n    0x" : " 0x") << table[i] << ',';
    source << "\n};\n";
}

/// Sines and cosines of every so-many-th step.
std::vector<SineAndCosine> Angles(int distance, int lastStep)
{
    // The values have 63 fractional bits. A sine or cosine of 1 becomes 2^63, which fits an
    // unsigned 64-bit integer but not a signed one.
    std::vector<SineAndCosine> angles;
    for (int step = 0; step <= lastStep; step += distance)
        angles.push_back({static_cast<uint64_t>(std::sin(Angle(step)) * 0x1p63),
                          static_cast<uint64_t>(std::cos(Angle(step)) * 0x1p63)});
    return angles;
}

void WriteAngles(std::ostream& source, const std::string& name, const std::vector<SineAndCosine>& angles)
{
    source << "\nalignas(64) const brigade::SineAndCosine brigade::" << name << "[] = {\n" << std::hex;
    for (const SineAndCosine& angle : angles)
        source << "    {0x" << angle.sine << ", 0x" << angle.cosine << "},\n";
    source << "};\n";
}

/// The sine table is kept as two small ones; false when they don't give back every entry.
bool WriteSines(const std::vector<int64_t>& sines)
{
    // Step s is split into s / FineSteps, which picks the coarse angle, and s % FineSteps, which
    // picks the fine one; SineOfSum joins the two. Each sum has to equal the full table's entry to
    // the last bit. The check comes before the file is opened, so a failure leaves an existing
    // SinLut.cpp untouched.
    std::vector<SineAndCosine> coarse = Angles(FineSteps, LastStep);
    std::vector<SineAndCosine> fine = Angles(1, FineSteps - 1);
    for (int step = 0; step <= LastStep; ++step)
        if (SineOfSum(coarse[step / FineSteps], fine[step % FineSteps]) != sines[step])
            return false;

    std::ofstream source("SinLut.cpp");
    source << "#include \"fixedpoint/TrigTables.h\"\n";
    WriteAngles(source, "CoarseAngles", coarse);
    WriteAngles(source, "FineAngles", fine);
    return true;
}

} // namespace

int main()
{
    auto sines = GenerateTable("SinLut", [](int step) { return Raw(std::sin(Angle(step))); });
    // The last step is the right angle, where the tangent has no finite value. What std::tan
    // returns there is too large for the cast in Raw, so the entry is set to the largest integer
    // instead.
    auto tangents =
        GenerateTable("TanLut", [](int step) { return step == LastStep ? INT64_MAX : Raw(std::tan(Angle(step))); });
    // Here a step stands for a cosine and not for an angle: entry 0 is the arc cosine of 0, a
    // quarter turn, and the last entry is that of 1, which is 0.
    auto arccosines = GenerateTable("AcosLut",
                                    [](int step)
                                    {
                                        // Single precision, as the digest wants it.
                                        double cosine = static_cast<float>(step) / static_cast<float>(LastStep);
                                        return Raw(std::acos(cosine));
                                    });
    WriteSource("TanLut", tangents);
    WriteSource("AcosLut", arccosines);
    if (WriteSines(sines))
        return 0;
    std::cerr << "The two small sine tables don't give the whole one\n";
    return 1;
}
