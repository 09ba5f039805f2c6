#pragma once

#include "core/OrderedMap.h"

#include <string>
#include <vector>

namespace brigade
{

/// Collects the assets that the next scene will show: each once, in the order in which they were first asked for.
class ResourceFinder
{
public:
    std::vector<std::string> PreLoadResources;
    std::vector<int> PreLoadSprites;
    OrderedMap<int, int> PreInstanceResources; ///< how many pooled instances, by resource id

    // Ids below 1 are ignored.
    void AddPreLoadResources(int id);
    void AddPreLoadResources(std::string path);
    void AddPreLoadSprites(int id);
    void AddPreInstanceResources(int id, int count); ///< the counts of an id add up
    void PreloadEffect(int id, int count);           ///< both loads and pools

    /// Adds what the battle needs that has just been initialised.
    void ReadStageResource(int stageId);

    void Clear() { *this = {}; }

private:
    void PreloadChefs();
    void PreloadFormula();
    void PreloadFood();
    void PreloadKitchenUtensil();
    void PreloadStation();
    void PreloadDeath();
    void PreloadStage(int key);
};

} // namespace brigade
