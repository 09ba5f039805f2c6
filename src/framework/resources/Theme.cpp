/*
 * Builds the path of a material from a theme and a name, and loads materials through ResManager,
 * logging those that are not found.
 */
#include "framework/resources/Theme.h"

#include "core/Debugger.h"
#include "framework/resources/ResManager.h"
#include "platform/render/Material.h"
#include <array>

namespace brigade
{

std::string Theme::GetMaterial(StageThemeType theme, std::string_view name)
{
    // Indexed by the value of StageThemeType, so both lists must keep the same order and length.
    static constexpr std::array Folders{"NoTheme", "Common", "Japan", "Dungeons",  "City",
                                        "Desert",  "China",  "Space", "Giantvege", "College"};
    // A negative value turns into a huge index, so one comparison covers both ends: -1 and 10 both
    // fall back to "NoTheme", while Desert, 5, gives "Environment/@Desert/Materials/".
    const auto index = static_cast<std::size_t>(theme);
    return fmt::format("Environment/@{0}/Materials/{1}.mat", Folders[index < Folders.size() ? index : 0], name);
}

std::shared_ptr<Material> Theme::GetCommonMaterial(std::string_view name)
{
    return GetGameObjectMaterial(GetMaterial(StageThemeType::Common, name));
}

std::shared_ptr<Material> Theme::GetGameObjectMaterial(const std::string& path)
{
    if (path.empty())
        return nullptr;
    auto material = ResManager::Load<Material>(path, ResLoaderType::Add);
    if (!material)
        Debugger::LogError("Not Found Material: " + path);
    return material;
}

} // namespace brigade
