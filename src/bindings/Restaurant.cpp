/*
 * Gives scripts the restaurant scene: the path grid with its cells and units, the
 * RestaurantManager and the components for camera, furniture and outline. BindRestaurant runs one
 * helper for each of these groups. Cells point at one another with plain pointers, so two rules
 * guard them: a script holds a cell through a shared_ptr, and a cell that a script writes into
 * another must belong to the same grid. CheckSameGrid enforces the second rule for links, parents
 * and listener arguments, and throws std::invalid_argument otherwise. Small value types stand in
 * for links and listeners, so that scripts hold owning pointers there too.
 */
#include "bindings/Bindings.h"
#include "frontend/restaurant/CameraMoveHandler.h"
#include "frontend/restaurant/FurnitureBindPos.h"
#include "frontend/restaurant/LookAtMainCamera.h"
#include "frontend/restaurant/OutlinePostEffect.h"
#include "frontend/restaurant/RestaurantManager.h"
#include "platform/animation/Tween.h"
#include "platform/input/Input.h"
#include "platform/script/ScriptTable.h"
#include "platform/script/ScriptType.h"

namespace brigade
{

/// A cell that a script holds outlives its grid.
template <>
struct ScriptHolder<AStarNode>
{
    // Being a shared_ptr itself, the holder keeps the cell alive for as long as the script has it.
    // An empty holder has no cell.
    struct Type : std::shared_ptr<AStarNode>
    {
        Type() = default;
        // The pointer must not be null, and a shared_ptr must own the cell already, or
        // shared_from_this throws std::bad_weak_ptr.
        Type(AStarNode* node) : std::shared_ptr<AStarNode>(node->shared_from_this()) {}
    };
};

namespace
{

/// A link as a script holds it.
struct AStarLinkNode
{
    // Shares ownership of the cell at the far end, where the link inside a cell has a plain
    // pointer.
    std::shared_ptr<AStarNode> node;
    int cost;
};

/// The listeners of a cell or of a unit as a script holds them.
struct AStarCallback
{
    // A callback taken from a cell sets node and leaves unit empty; one taken from a unit does the
    // reverse. Each Invoke method tests the pointer that it needs, so the call that does not fit
    // does nothing.
    std::shared_ptr<AStarNode> node;
    std::shared_ptr<AStarUnit> unit;

    // Passes the argument to the listeners as it is, even when null; the cell's aStarNodeParam is
    // not put in its place.
    void InvokeHeuristic(AStarNode* argument) const
    {
        if (node)
            node->onLinksStale.Invoke(argument);
    }

    void InvokeIsPassableChange() const
    {
        if (unit)
            unit->OnIsPassableChange.Invoke();
    }
};

/// What a script writes into a cell must end with the cell's own grid.
AStarNode* CheckSameGrid(const AStarNode& node, AStarNode* other)
{
    // A null cell passes, which lets a script clear a reference. A cell without a grid accepts no
    // other: without the test of node.grid, two cells that both lack one would compare equal and
    // pass.
    if (other && (!node.grid || other->grid != node.grid))
        throw std::invalid_argument("the cells are not of one grid");
    return other;
}

// Builds a fresh list, so changes that a script makes to it reach the cell only when the list is
// assigned to links again, through SetLinks.
std::vector<AStarLinkNode> LinksOf(const AStarNode& node)
{
    std::vector<AStarLinkNode> links;
    for (const auto& link : node.links)
        links.push_back({link.node->shared_from_this(), link.cost});
    return links;
}

// Checks all links before it touches the cell, so a link into another grid throws and leaves the
// old links whole. Entries without a cell are dropped: of three links whose second has none, two
// are stored, in their order.
void SetLinks(AStarNode& node, const std::vector<AStarLinkNode>& links)
{
    std::vector<AStarNode::Link> checked;
    for (const AStarLinkNode& link : links)
        if (AStarNode* const other = CheckSameGrid(node, link.node.get()))
            checked.push_back({other, link.cost});
    node.links = std::move(checked);
}

// Takes the list by value, so that empty entries can be removed and the rest moved into the cell.
// Units that are listed twice stay twice.
void SetUnits(AStarNode& node, std::vector<std::shared_ptr<AStarUnit>> units)
{
    std::erase(units, nullptr);
    node.units = std::move(units);
}

// The argument is checked and stored first, so a cell of another grid throws before the listener
// is added. A cell has one argument for all its listeners: the latest call replaces it, and null
// clears it.
void AddHeuristic(AStarNode& node, std::function<void(AStarNode*)> listener, AStarNode* argument)
{
    node.aStarNodeParam = CheckSameGrid(node, argument);
    node.onLinksStale.AddListener(std::move(listener));
}

/// The path also becomes the content of the script's own list.
AStarUtils::Path FindPathInto(AStarUtils& grid, AStarNode* start, AStarNode* end, const ScriptTable& list)
{
    // The search runs and its path is returned whether or not there is a list to fill.
    AStarUtils::Path path = grid.FindPath(start, end);
    if (list)
        list.Fill(path);
    return path;
}

// The type of &Node::nodeX names the class that declares the member, so the template parameter is
// a member of the base AStarCell<AStarNode>. The lambdas then read and write it on an AStarNode,
// the type being registered.
template <int AStarCell<AStarNode>::*Member>
void BindCellNumber(ScriptType<AStarNode>& type, const char* name)
{
    type.Property<[](const AStarNode& node) { return node.*Member; },
                  [](AStarNode& node, int value) { node.*Member = value; }>(name);
}

void BindPaths(ScriptMachine& scripts)
{
    using Unit = AStarUnit;
    // Listeners are added as std::function but removed as ScriptSlot, because two std::function
    // objects cannot be compared with each other to find the one to remove.
    ScriptType<Unit>(scripts, "AStarUnit")
        .Property<&Unit::IsPassable, &Unit::SetIsPassable>("IsPassable")
        .Property<[](const std::shared_ptr<Unit>& unit) {
            // Only the unit is set, so InvokeHeuristic on this callback does nothing.
            return AStarCallback{{}, unit};
        }>("aStarCallback")
        .Method<[](Unit& unit, std::function<void()> listener)
                { unit.OnIsPassableChange.AddListener(std::move(listener)); }>("AddIsPassableChange")
        .Method<[](Unit& unit, const ScriptSlot<void()>& listener)
                { unit.OnIsPassableChange.RemoveListener(listener); }>("RemoveIsPassableChange");

    using Node = AStarNode;
    // Kept in a variable so that BindCellNumber can add the int members one by one before the
    // chain below goes on with the same registration.
    ScriptType<Node> node(scripts, "AStarNode");
    BindCellNumber<&Node::nodeX>(node, "nodeX");
    BindCellNumber<&Node::nodeY>(node, "nodeY");
    BindCellNumber<&Node::f>(node, "f");
    BindCellNumber<&Node::g>(node, "g");
    BindCellNumber<&Node::searchPathCheckNum>(node, "searchPathCheckNum");
    BindCellNumber<&Node::walkableRangeCheckNum>(node, "walkableRangeCheckNum");
    // The setters that take a cell go through CheckSameGrid, and units and links through SetUnits
    // and SetLinks. Reading aStarNodeParam while none is set gives the cell itself, so a script
    // does not get nil there, although the stored pointer stays null.
    node.Property<[](const Node& n) { return n.walkable; }, [](Node& n, bool walkable) { n.walkable = walkable; }>(
            "walkable")
        .Property<[](const Node& n) { return n.parentNode; },
                  [](Node& n, Node* parent) { n.parentNode = CheckSameGrid(n, parent); }>("parentNode")
        .Property<[](const Node& n) { return n.binaryHeapNode; },
                  [](Node& n, std::size_t position) { n.binaryHeapNode = position; }>("binaryHeapNode")
        .Property<[](Node& n) { return n.aStarNodeParam ? n.aStarNodeParam : &n; },
                  [](Node& n, Node* argument) { n.aStarNodeParam = CheckSameGrid(n, argument); }>("aStarNodeParam")
        .Property<[](Node& n) {
            // Only the cell is set, so InvokeIsPassableChange on this callback does nothing.
            return AStarCallback{n.shared_from_this(), {}};
        }>("aStarCallback")
        .Property<&LinksOf, &SetLinks>("links")
        .Property<&Node::units, &SetUnits>("units")
        .Property<[](const Node& n) { return n.units.size(); }>("unitCount")
        .Method<[](Node& n, const ScriptSlot<void(Node*)>& listener) { n.onLinksStale.RemoveListener(listener); }>(
            "RemoveHeuristic")
        .Methods<&AddHeuristic, &Node::SetPassable, &Node::AddUnit, &Node::RemoveUnit, &Node::RefreshPassCost,
                 &Node::Destroy, &Node::ToString>()
        .Operator<&Node::ToString>("__tostring");
    ScriptType<AStarLinkNode>(scripts, "AStarLinkNode")
        .Property<[](const AStarLinkNode& link) { return link.node.get(); }>("node")
        .Fields<&AStarLinkNode::cost>();
    ScriptType<AStarCallback>(scripts, "AStarCallback")
        .Methods<&AStarCallback::InvokeHeuristic, &AStarCallback::InvokeIsPassableChange>();

    using Grid = AStarUtils;
    using Path = Grid::Path;
    // FindPath has three forms under one name: four ints give a path that may be absent, two cells
    // give a path, and two cells with a list also fill that list. Pick chooses an overload by its
    // signature, since the bare name would be ambiguous.
    ScriptType<Grid>(scripts, "AStarUtils")
        .Method<[](const Grid& grid, int x, int y) { return grid.GetNode(x, y); }>("GetNode")
        .Method<[](Grid& grid) { grid.Destroy(); }>("Destroy")
        .Method<Pick<std::optional<Path>(int, int, int, int)>(&Grid::FindPath),
                Pick<Path(Node*, Node*)>(&Grid::FindPath), &FindPathInto>("FindPath")
        .Methods<&Grid::SetNodePassable, &Grid::WalkableRange, &Grid::AddUnit, &Grid::RemoveUnit, &Grid::Clear>();
}

/// A static function as a method: scripts call all of the manager's on its object.
template <auto Function>
struct OnManager;

// Takes the function pointer's type apart into result and parameters, then puts an unused manager
// in front. A static R(A, B) thus becomes R(const RestaurantManager&, A, B), the shape that a
// method call from a script needs.
template <class Result, class... Parameters, Result (*Function)(Parameters...)>
struct OnManager<Function>
{
    static Result Call(const RestaurantManager& /*manager*/, Parameters... arguments) { return Function(arguments...); }
};

void BindManager(ScriptMachine& scripts)
{
    using M = RestaurantManager;
    // Static functions pass through OnManager or a lambda with an unused manager.
    // ControlSceneObjectSubNode has a second form that takes a SceneObject and passes its
    // transform on. GetVector3List returns a new empty list on each call, and GetMousePosition
    // returns x and y as a pair.
    ScriptType<M, Component>(scripts, "RestaurantManager")
        .Property<&M::Instance>("Instance")
        .Fields<&M::RootTrans, &M::CameraDefaultPos>()
        .Methods<&M::Init, &M::Destroy>()
        .Method<&OnManager<&M::DelayActiveTarget>::Call>("DelayActiveTarget")
        .Method<&OnManager<&M::ControlSceneObjectSubNode>::Call,
                [](const M&, SceneObject& parent, bool active, std::string_view names)
                { M::ControlSceneObjectSubNode(&parent.GetTransform(), active, names); }>("ControlSceneObjectSubNode")
        .Method<&OnManager<&M::SetFurnitureMatInfo>::Call>("SetFurnitureMatInfo")
        .Method<&OnManager<&M::SetGridRendererScale>::Call>("SetGridRendererScale")
        .Method<&OnManager<&M::Raycast>::Call>("Raycast")
        .Method<&OnManager<&M::GenerateGridUID>::Call>("GenerateGridUID")
        .Method<&OnManager<&M::GenerateAStarUtil>::Call>("GenerateAStarUtil")
        .Method<[](const M&) { return std::vector<Vector3>(); }>("GetVector3List")
        .Method<[](const M&) { return std::tuple(Input::MousePosition().x, Input::MousePosition().y); }>(
            "GetMousePosition")
        .Method<[](const M&, int type, float xx, float yy)
                {
                    // The point is computed once and returned as three coordinates instead of one
                    // Vector3.
                    const Vector3 point = M::GetPlanePoint(type, xx, yy);
                    return std::tuple(point.x, point.y, point.z);
                }>("GetPlanePoint");
}

void BindRestaurantComponents(ScriptMachine& scripts)
{
    using Rig = CameraMoveHandler;
    ScriptType<Rig, Component>(scripts, "CameraMoveHandler")
        .Fields<&Rig::PanSpeed, &Rig::ZoomSpeedTouch, &Rig::ZoomSpeedMouse, &Rig::BoundsX, &Rig::BoundsZ,
                &Rig::ZoomBounds, &Rig::AblePanMove, &Rig::AbleZoom, &Rig::PanMoveAction>()
        .Methods<&Rig::SetCameraCapacity>()
        .Method<&Rig::SetPosition, [](Rig& rig, float x, float y, float z) {
            // Gathers three separate numbers into the vector that the first form takes.
            rig.SetPosition({x, y, z});
        }>("SetPosition");

    using Furniture = FurnitureBindPos;
    // GetLength is called without an object and so stands under Functions, while GetPointArray
    // needs a FurnitureBindPos.
    ScriptType<Furniture, Component>(scripts, "FurnitureBindPos")
        .Fields<&Furniture::TargetRenderer, &Furniture::UIPoint, &Furniture::KitchenAnim, &Furniture::ReachPoints,
                &Furniture::WorkPoints, &Furniture::PlatePoints, &Furniture::OtherPoints>()
        .Functions<&Furniture::GetLength>()
        .Methods<&Furniture::GetPointArray>();

    using Area = GridUnlockBindPos;
    ScriptType<Area, Component>(scripts, "GridUnlockBindPos")
        .Fields<&Area::TargetRender, &Area::Effect, &Area::Others>()
        .Methods<&Area::SetMaterial>();

    using Outline = OutlinePostEffect;
    ScriptType<Outline, Component>(scripts, "OutlinePostEffect")
        .Fields<&Outline::DrawSimple, &Outline::PostMaterial, &Outline::OutlineColor, &Outline::MainCamera,
                &Outline::MaskCamera>()
        .Methods<&Outline::SetOutlineColor>();
    // Has no members for scripts; the registration gives them the type and its base alone.
    ScriptType<LookAtMainCamera, Component>(scripts, "LookAtMainCamera");
}

} // namespace

void BindRestaurant(ScriptMachine& scripts)
{
    BindPaths(scripts);
    BindManager(scripts);
    BindRestaurantComponents(scripts);
}

} // namespace brigade
