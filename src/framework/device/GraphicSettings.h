#pragma once

#include <string>

namespace RES
{
enum GraphicLevel : int;
class PB_GraphicsSetting;
} // namespace RES

namespace brigade
{

class Blueprint;

/// The graphics quality level. It also decides which variant of an asset a resource id stands for.
class GraphicSettings
{
public:
    /// The level applied last; the lowest one until then.
    static RES::GraphicLevel Level() { return sLevel; }

    /// The settings of that level; null until one is applied.
    static const RES::PB_GraphicsSetting* PB_GraphicsSetting();

    /// Applies a level. One that has no settings is refused, with a line in the log.
    static void RefreshGraphicsQuality(RES::GraphicLevel level);

    /// Forgets the level and its settings, as if none had been applied.
    static void Clear();

    /// The shadows of lights that ask for some; 0, none, until a level is applied.
    static int GetLightShadows();

    /// Disables the secondary motion of characters at the lowest level. An empty path stands for a character.
    static void CheckMotionBones(const std::string& path, Blueprint& model);

private:
    static inline RES::GraphicLevel sLevel{};
};

} // namespace brigade
