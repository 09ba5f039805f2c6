// Writes the trigonometry tables into the current folder: as C++ source, and as raw numbers for the check of digests.

#include <cmath>
#include <cstdint>
#include <cstdio>
#include <fstream>
#include <string>
#include <vector>

namespace
{

constexpr int Last = 205886;

double Angle(int i)
{
    return i * M_PI * 0.5 / Last;
}

template <class Function>
void GenerateTable(const std::string& name, Function value)
{
    std::vector<int64_t> table;
    for (int i = 0; i <= Last; ++i)
        table.push_back(value(i));

    std::ofstream(name + ".bin", std::ios::binary)
        .write(reinterpret_cast<const char*>(table.data()), static_cast<std::streamsize>(table.size() * 8));

    std::ofstream source(name + ".cpp");
    source << "#include \"fixedpoint/TrigTables.h\"\n\nconst int64_t brigade::" << name << "[] = {" << std::hex;
    for (int i = 0; i <= Last; ++i)
        source << (i % 8 == 0 ? "\n    0x" : " 0x") << table[i] << ',';
    source << "\n};\n";
}

int64_t Scale(double value)
{
    return static_cast<int64_t>(value * 0x1p32);
}

} // namespace

int main()
{
    GenerateTable("SinLut", [](int i) { return Scale(std::sin(Angle(i))); });
    GenerateTable("TanLut", [](int i) { return i == Last ? INT64_MAX : Scale(std::tan(Angle(i))); });
    GenerateTable("AcosLut",
                  [](int i)
                  {
                      double cosine =
                          static_cast<float>(i) / static_cast<float>(Last); // rounded to single precision on purpose
                      return Scale(std::acos(cosine));
                  });
}
