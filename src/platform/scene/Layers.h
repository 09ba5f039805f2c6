#pragma once

#include <string_view>

namespace brigade
{

/// A bit for each layer.
using LayerMask = int;

/// The layers of scene objects that have a name.
class Layers
{
public:
    static constexpr int Default = 0;
    static constexpr int Untouchable = 2; ///< rays pass through it unless they ask for it
    static constexpr int UI = 5;

    /// -1 for a name that no layer has.
    static constexpr int NameToLayer(std::string_view name)
    {
        for (const Named& named : Names)
            if (named.name == name)
                return named.layer;
        return -1;
    }

    /// The number counts modulo 32, so that of an unknown name selects layer 31.
    static constexpr LayerMask MaskOf(int layer) { return 1 << (layer & 31); }

private:
    struct Named
    {
        std::string_view name;
        int layer;
    };

    static constexpr Named Names[] = {
        {"Default", Default}, {"Untouchable", Untouchable}, {"UI", UI},        {"Ground", 8},
        {"Building", 9},      {"BuildingOutline", 10},      {"Character", 11}, {"Preview", 12}};
};

} // namespace brigade
