/*
 * Ties the names of bind points to transforms in a model. The constructors of the subclasses fill
 * the list with names, Awake searches the nodes below the root for them, and GetPoint then looks a
 * name up in the list.
 */
#include "view/model/BindPointGroup.h"

#include "platform/scene/Fields.h"
#include "view/model/BindPointType.h"
#include <algorithm>

namespace brigade
{

void BindPoint::Describe(Fields& fields)
{
    fields("name", name);
    fields("transform", transform);
}

// Null stands both for a name that is not in the list and for one whose node has not been found.
Transform* BindPointGroup::GetPoint(std::string_view name) const
{
    const auto point = std::ranges::find(BindPoints, name, &BindPoint::name);
    return point == BindPoints.end() ? nullptr : point->transform.Get();
}

void BindPointGroup::Describe(Fields& fields)
{
    fields("BindPoints", BindPoints);
}

void BindPointGroup::Awake()
{
    // The search overwrites a point whenever a node bears its name, so the list is copied first
    // and the points that were already set are put back. This goes by index, which works because
    // the search neither adds nor reorders entries.
    const std::vector<BindPoint> stored = BindPoints;
    AutoFindMatchPoint();
    for (std::size_t i = 0; i < stored.size(); ++i)
        if (stored[i].transform)
            BindPoints[i] = stored[i];
}

void BindPointGroup::SetNames(std::initializer_list<std::string_view> names)
{
    for (const std::string_view name : names)
        BindPoints.push_back({std::string(name), nullptr});
}

void BindPointGroup::AutoFindMatchPoint()
{
    // The walk starts at the children: the root carries this group itself, and FindMatchName turns
    // back at a node with a group.
    for (int i = 0; i < GetTransform().ChildCount(); ++i)
        FindMatchName(*GetTransform().GetChild(i));
}

void BindPointGroup::FindMatchName(Transform& node)
{
    // A nested model keeps its own points.
    if (!node.IsAlive() || node.GetComponent<BindPointGroup>())
        return;
    // Names must match exactly. Of several nodes with the same name the last one in depth-first
    // order wins, and a point without a match keeps the transform it had.
    if (const auto point = std::ranges::find(BindPoints, node.Object().Name(), &BindPoint::name);
        point != BindPoints.end())
        point->transform = node;
    for (int i = 0; i < node.ChildCount(); ++i)
        FindMatchName(*node.GetChild(i));
}

PlayerBindPoint::PlayerBindPoint()
{
    using Point = BindPointType;
    // clang-format off
    SetNames({Point::AttachPoint, Point::KnifePoint, Point::WavePoint, Point::VFXPoint, Point::HidePuffPoint,
              Point::DizzyPoint, Point::EffectPoint, Point::TalkPoint, Point::BuffPoint, Point::Bip001_Head,
              Point::Bip001_L_Hand, Point::Bip001_L_Toe0, Point::Bip001_Pelvis, Point::Bip001_R_Hand,
              Point::Bip001_R_Toe0, Point::Bip001_Spine1, Point::Pendant_Back_A, Point::Pendant_Back_B,
              Point::Pendant_Head_A, Point::Pendant_Head_B, Point::Pendant_Head_C_L, Point::Pendant_Head_D_L,
              Point::Pendant_Head_C_R, Point::Pendant_Head_D_R, Point::Bip001_Spine, Point::Head});
    // clang-format on
}

StationBindPoint::StationBindPoint()
{
    using Point = BindPointType;
    SetNames({Point::AttachPoint, Point::AttachPoint2, Point::VFXPoint, Point::Knife, Point::NpcPoint,
              Point::InnerPoint, Point::PingAimRoot, Point::Board, Point::Order, Point::Tip});
}

UtensilBindPoint::UtensilBindPoint()
{
    SetNames({BindPointType::AttachPoint});
}

} // namespace brigade
