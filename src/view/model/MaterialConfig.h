#pragma once

#include "battle/types/Team.h"
#include "framework/resources/Theme.h"
#include "platform/scene/SceneObject.h"
#include <string>

namespace brigade
{

class Renderer;

/// Switches the renderer of its object between a normal and a highlight material. They are named by theme, or set in
/// the blueprint as "normal" and "highlight". Without either, the normal one is the renderer's own, and the highlight
/// one a brighter copy of it with an outline.
class MaterialConfig : public Component
{
public:
    struct Paths
    {
        std::string normal;
        std::string highlight;
    };

    std::string _normalMaterial;
    std::string _highlightMaterial;
    StageThemeType _themeType = StageThemeType::NoTheme;
    bool _themeTeam = false; ///< a station's materials come in team variants

    StageThemeType ThemeType() const { return _themeType; }
    /// Either may be empty. The local team always takes the variant "TeamA", except for an observer.
    Paths GetMaterialPaths(bool hasTeam, Team team) const;
    /// Loads the materials and shows the normal one.
    void LoadTheme(const Theme* theme, bool hasTeam, Team team);
    /// The outline is red for a forbidden action, else light blue.
    void OnHighlight(bool forbidden);
    void OffHighlight();

protected:
    void Describe(Fields& fields) override;

private:
    Renderer* FindRenderer();
    const std::shared_ptr<Material>& OutlinedCopyOf(const std::shared_ptr<Material>& material);

    Handle<Renderer> mMeshRenderer;
    std::shared_ptr<Material> mNormal;
    std::shared_ptr<Material> mHighlight;
    std::shared_ptr<Material> mOutlined;     ///< stands in for a missing highlight material
    std::shared_ptr<Material> mOutlinedFrom; ///< the material that it was copied from
    bool mHasCheckMeshRender = false;
};

} // namespace brigade
