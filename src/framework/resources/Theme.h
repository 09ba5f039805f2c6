#pragma once

#include "framework/resources/StageThemeType.h"
#include <memory>
#include <string>
#include <string_view>

namespace brigade
{

class Material;

/// Finds the materials of a stage's look.
class Theme
{
public:
    /// The path of a theme's material.
    static std::string GetMaterial(StageThemeType theme, std::string_view name);
    /// A material of the theme Common; null, and logged, when there is none.
    static std::shared_ptr<Material> GetCommonMaterial(std::string_view name);
    /// The material at a path; null for an empty path, and logged when there is none.
    static std::shared_ptr<Material> GetGameObjectMaterial(const std::string& path);
};

} // namespace brigade
