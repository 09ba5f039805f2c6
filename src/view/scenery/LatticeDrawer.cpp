/*
 * Builds the text labels of the kitchen's lattice and supplies the drawer and the line material.
 * Init walks the index range, skips indexes without a grid and posts one label for each remaining
 * cell. The labels are a snapshot: a change in the lattice shows only after another Init.
 */
#include "view/scenery/LatticeDrawer.h"

#include "battle/kitchen/Station.h"
#include "battle/map/LatticeManager.h"
#include "battle/map/LatticeReadOnlyScope.h"
#include "platform/render/Material.h"
#include "platform/scene/Fields.h"
#include "platform/scene/SceneManager.h"

#include <fmt/format.h>

namespace brigade
{

void LatticeDrawer::Describe(Fields& fields)
{
    fields("IsNeedRef", IsNeedRef);
}

LatticeDrawer& LatticeDrawer::GetDrawer()
{
    auto* const drawer = SceneManager::FindComponent<LatticeDrawer>();
    return drawer ? *drawer : SceneObject::Create("PhysicsConfig").AddComponent<LatticeDrawer>();
}

const std::shared_ptr<Material>& LatticeDrawer::CreateLineMaterial()
{
    static const auto lineMaterial =
        Material::Parse(R"({"shader": "Unlit", "_SrcBlend": 5, "_DstBlend": 10, "_Cull": 0, "_ZWrite": 0})");
    return lineMaterial;
}

void LatticeDrawer::Init()
{
    const LatticeReadOnlyScope readOnly;
    LatticeManager& lattice = *LatticeManager::Instance();
    const float cellUnit = lattice.GridUnit().AsFloat();
    BoxSize = {cellUnit, 0, cellUnit};
    // Without this, a second Init would list the cells twice. Labels posted from outside go as
    // well.
    _labels.clear();
    // The upper index is exclusive: from 0 to 3, the columns 0, 1 and 2 are labelled.
    for (int x = lattice.InitMinIdx().x; x < lattice.InitMaxIdx().x; ++x)
        for (int z = lattice.InitMinIdx().z; z < lattice.InitMaxIdx().z; ++z)
        {
            const Grid* const grid = lattice.GetGridByIndex(x, z);
            if (!grid)
                continue;
            // Cell 3, 5 with the stations 12 and 14 reads "3:5 | 12 | 14".
            std::string text = fmt::format("{0}:{1}", x, z);
            for (const Station* const station : grid->Stations())
                text += fmt::format(" | {0}", station->GetGuid());
            PostLabel({{cellUnit * static_cast<float>(x), _initY, cellUnit * static_cast<float>(z)},
                       std::move(text),
                       grid->IsWalkAble()});
        }
}

} // namespace brigade
