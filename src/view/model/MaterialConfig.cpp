/*
 * Picks a model's normal and highlight materials and swaps them on its renderer. LoadTheme builds
 * the paths, loads what they name and shows the normal material; OnHighlight and OffHighlight then
 * switch between the two. Where no highlight material exists, an outlined copy of the shown one
 * takes its place, and the source is remembered so that it can be put back.
 */
#include "view/model/MaterialConfig.h"

#include "battle/engine/EngineBattle.h"
#include "battle/stages/TeamManager.h"
#include "core/Debugger.h"
#include "platform/render/Renderer.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"
#include "view/model/Outline.h"

namespace brigade
{

namespace
{

constexpr Color HighlightGlow{0.18F, 0.22F, 0.25F, 1};

// An observer sees Team::TeamA as "TeamA"; a player sees his own team so, whichever it is, and the
// other as "TeamB".
std::string_view TeamVariant(Team team)
{
    if (team == Team::NoTeam)
        return "NoTeam";
    const bool isObserving = EngineBattle::Instance()->GetLockStepMode() == LockStepMode::Observer;
    return team == (isObserving ? Team::TeamA : TeamManager::Instance()->SelfTeam()) ? "TeamA" : "TeamB";
}

std::string PathFromRoot(const Transform& node)
{
    return node.Parent() ? PathFromRoot(*node.Parent()) + "/" + node.Object().Name() : node.Object().Name();
}

} // namespace

MaterialConfig::Paths MaterialConfig::GetMaterialPaths(bool hasTeam, Team team) const
{
    Paths paths;
    if (_themeType == StageThemeType::NoTheme)
        return paths;

    // With a team, "Pot" becomes "Pot_TeamA" and its highlight "Pot_TeamA_HighLight";
    // _highlightMaterial then only decides whether there is a highlight at all.
    const std::string normal = hasTeam ? fmt::format("{0}_{1}", _normalMaterial, TeamVariant(team)) : _normalMaterial;
    if (!_normalMaterial.empty())
        paths.normal = Theme::GetMaterial(_themeType, normal);
    if (!_highlightMaterial.empty())
        paths.highlight = Theme::GetMaterial(_themeType, hasTeam ? normal + "_HighLight" : _highlightMaterial);
    return paths;
}

void MaterialConfig::LoadTheme(const Theme* /*theme*/, bool hasTeam, Team team)
{
    const Paths paths = GetMaterialPaths(hasTeam, team);
    // A load that yields null keeps the material from the blueprint or from an earlier load.
    if (auto normal = Theme::GetGameObjectMaterial(paths.normal))
        mNormal = std::move(normal);
    if (auto highlight = Theme::GetGameObjectMaterial(paths.highlight))
        mHighlight = std::move(highlight);
    OffHighlight();
}

void MaterialConfig::OnHighlight(bool forbidden)
{
    Renderer* const renderer = FindRenderer();
    if (!renderer)
        return;

    const std::shared_ptr<Material> shown = renderer->SharedMaterial();
    if (mHighlight)
    {
        // Keeps the renderer's own material before it is replaced, as OffHighlight has nothing
        // else to restore here.
        if (!mNormal)
            mNormal = shown;
        renderer->SetSharedMaterial(mHighlight);
    }
    else if (!mOutlined || shown != mOutlined)
        renderer->SetSharedMaterial(OutlinedCopyOf(shown ? shown : Material::Default()));

    if (Outline::IsDrawnBy(renderer->SharedMaterial().get()))
        Outline::Tint(*renderer, forbidden);
}

void MaterialConfig::OffHighlight()
{
    Renderer* const renderer = FindRenderer();
    if (!renderer)
        return;

    // The outlined copy is taken off only while it is still shown, so a material set in the
    // meantime stays.
    if (mNormal)
        renderer->SetSharedMaterial(mNormal);
    else if (mOutlined && renderer->SharedMaterial() == mOutlined)
        renderer->SetSharedMaterial(mOutlinedFrom);
    Outline::Untint(*renderer);
}

void MaterialConfig::Describe(Fields& fields)
{
    fields("_normalMaterial", _normalMaterial);
    fields("_highlightMaterial", _highlightMaterial);
    fields("_themeType", _themeType,
           {"NoTheme", "Common", "Japan", "Dungeons", "City", "Desert", "China", "Space", "Giantvege", "College"});
    fields("_themeTeam", _themeTeam);
    fields("mMeshRenderer", mMeshRenderer);
    fields("normal", mNormal);
    fields("highlight", mHighlight);
}

Renderer* MaterialConfig::FindRenderer()
{
    // The flag allows one search, so a model without a renderer logs its warning once and not at
    // every highlight.
    if (!mMeshRenderer && !std::exchange(mHasCheckMeshRender, true))
    {
        mMeshRenderer = GetComponent<Renderer>();
        if (!mMeshRenderer)
            Debugger::LogWarning("no render: " + PathFromRoot(GetTransform()));
    }
    return mMeshRenderer.Get();
}

const std::shared_ptr<Material>& MaterialConfig::OutlinedCopyOf(const std::shared_ptr<Material>& material)
{
    // The copy is made anew only when the source changes. The source must not be null, since it is
    // dereferenced.
    if (mOutlinedFrom != material)
    {
        mOutlinedFrom = material;
        mOutlined = std::make_shared<Material>(*material);
        mOutlined->SetShader(Shader::Find("Outline"));
        mOutlined->SetColor("_EmissionColor", HighlightGlow);
    }
    return mOutlined;
}

} // namespace brigade
