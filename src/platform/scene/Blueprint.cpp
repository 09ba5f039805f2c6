/*
 * Turns a JSON tree into scene objects with components, and such objects back into JSON. Make
 * works in passes: Build creates the objects and components and lists which JSON belongs to which
 * component, then ReadFields goes through that list, and the callers wake the components last. All
 * objects thus exist before a field is read, and all fields are read before a component wakes. The
 * list's order also decides who wins: for one component, later entries are read over earlier ones.
 */
#include "platform/scene/Blueprint.h"

#include "core/Console.h"
#include "platform/io/JsonMistakes.h"
#include "platform/scene/ComponentTypes.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Layers.h"
#include "platform/scene/RectTransform.h"

#include <algorithm>
#include <exception>
#include <optional>
#include <set>
#include <string>

namespace brigade
{
namespace
{

/// More levels than any model has: a damaged file must not exhaust the stack.
constexpr int MostLevels = 200;

constexpr std::string_view MeshRendererType = "MeshRenderer";

template <class Visitor>
void ForEach(const JsonValue& node, std::string_view list, const Visitor& visit)
{
    // A missing list, or a value that is no array, counts as empty.
    const JsonValue* const elements = Json::Find(node, list);
    if (elements && elements->IsArray())
        for (const JsonValue& element : elements->GetArray())
            visit(element);
}

/// Looks for all of them, so that JsonMistakes learns them all.
bool HasAny(const JsonValue& node, std::initializer_list<std::string_view> keys)
{
    return std::ranges::count_if(keys, [&](std::string_view key) { return Json::Find(node, key) != nullptr; }) > 0;
}

/// Visits the type and the fields of each component of an object, in whichever form it is written.
template <class Visitor>
void ForEachComponent(const JsonValue& node, const Visitor& visit)
{
    if (!node.IsObject())
        return;
    // These short forms need no object of their own: the node itself holds the fields. With shapes
    // present, the keys of a RectTransform are not looked for.
    if (Json::Find(node, "shapes"))
        visit(MeshRendererType, node);
    else if (HasAny(node, {"anchor", "size", "at", "margin"}))
        visit(TypeName<RectTransform>(), node);
    // A key that starts with a capital letter names a component: of {"name": "lamp", "Light": {}}
    // only Light is visited here.
    for (const auto& [key, json] : node.GetObject())
        if (const char* const type = key.GetString(); *type >= 'A' && *type <= 'Z')
        {
            JsonMistakes::Note(node, &json);
            visit(type, json);
        }
    ForEach(node, "components", [&](const JsonValue& json) { visit(Json::Get(json, "type", std::string()), json); });
    // Coming last, a place written on the node itself is read after one in a Transform component
    // inside it.
    if (HasAny(node, {"position", "rotation", "scale"}))
        visit(TypeName<Transform>(), node);
}

/// `seen` holds the models that were searched already.
bool HasActiveComponent(const JsonValue& node, std::string_view type, int depth, std::set<std::string>& seen)
{
    // An inactive node hides everything below it, its model included.
    if (!Json::Get(node, "active", true) || depth > MostLevels)
        return false;
    bool has = false;
    ForEachComponent(node, [&](std::string_view found, const JsonValue&) { has = has || found == type; });
    ForEach(node, "children",
            [&](const JsonValue& child) { has = has || HasActiveComponent(child, type, depth + 1, seen); });
    // The model is searched only when the node and its children had no match. Inserting fails for
    // a path that was seen before, which ends the search in models that hold each other.
    if (const std::string path = Json::Get(node, "model", std::string()); !has && seen.insert(path).second)
        if (const auto model = AssetSource::Load<Blueprint>(path))
            return HasActiveComponent(model->Description(), type, depth + 1, seen);
    return has;
}

// Climbs from the object to `top`, which must be the object itself or above it. Parents beyond
// `top` do not count.
bool IsActiveBelow(const SceneObject& object, const SceneObject& top)
{
    return object.ActiveSelf() && (&object == &top || IsActiveBelow(object.GetTransform().Parent()->Object(), top));
}

} // namespace

/// The components that were made, and what the blueprints say of them.
struct Blueprint::Made
{
    struct Entry
    {
        // Not owned: the scene object holds the component.
        Component* component;
        const JsonValue* fields;
        const Blueprint* source; ///< that the fields are written in
        SceneObject* top;        ///< of that blueprint
        bool isPaint = false;    ///< the fields are those of an object above
    };

    std::vector<Entry> entries;
    std::vector<std::shared_ptr<Blueprint>> models; ///< all that were included: the entries point into them
    // Used as a stack: the last one is the source of new entries, and a model found anywhere in it
    // would contain itself.
    std::vector<const Blueprint*> open;             ///< those that are being built
};

std::shared_ptr<Blueprint> Blueprint::Parse(std::string_view text)
{
    auto blueprint = std::make_shared<Blueprint>();
    blueprint->mTree = JsonMistakes::Parse(text);
    return blueprint;
}

std::shared_ptr<Blueprint> Blueprint::Of(SceneObject& object)
{
    auto blueprint = std::make_shared<Blueprint>();
    // Only the value part of the document is replaced. Its allocator stays, since it owns the
    // memory of the nodes that Describe has just made.
    static_cast<JsonValue&>(blueprint->mTree) = blueprint->Describe(object, object);
    return blueprint;
}

// Describes the object and, by calling itself, its children. `top` stays the same for the whole
// tree and is handed to the fields of each component.
JsonValue Blueprint::Describe(SceneObject& object, SceneObject& top)
{
    JsonDocument::AllocatorType& allocator = mTree.GetAllocator();
    JsonValue components(rapidjson::kArrayType);
    for (const auto& component : object.mComponents)
    {
        const std::string_view type = ComponentTypes::NameOf(*component);
        // Components without a registered type name could not be created again from the file, so
        // they are left out, as are dead ones.
        if (type.empty() || !component->IsAlive())
            continue;
        JsonValue json(rapidjson::kObjectType);
        json.AddMember("type", Json::Text(type, allocator), allocator);
        json.AddMember("enabled", component->Enabled(), allocator);
        Fields fields(json, allocator, top, mAssets);
        component->Describe(fields);
        components.PushBack(json, allocator);
    }

    JsonValue children(rapidjson::kArrayType);
    const Transform& transform = object.GetTransform();
    for (int i = 0; i < transform.ChildCount(); ++i)
        children.PushBack(Describe(transform.GetChild(i)->Object(), top), allocator);

    JsonValue node(rapidjson::kObjectType);
    node.AddMember("name", Json::Text(object.Name(), allocator), allocator);
    node.AddMember("layer", object.Layer(), allocator);
    node.AddMember("active", object.ActiveSelf(), allocator);
    node.AddMember("components", components, allocator);
    node.AddMember("children", children, allocator);
    return node;
}

SceneObject& Blueprint::Instantiate(Transform* parent) const
{
    Made made;
    SceneObject& top = Make(parent, made);
    // Waking waits until Make is done, so a component that wakes finds the whole tree built and
    // its fields read.
    for (const Made::Entry& entry : made.entries)
        entry.component->Wake();
    return top;
}

void Blueprint::InstantiateScene() const
{
    Made made;
    SceneObject& top = Make(nullptr, made);
    // Detaching the first child moves the next one to index 0, so the loop ends when no child is
    // left.
    while (Transform* const child = top.GetTransform().GetChild(0))
        child->SetParent(nullptr, false);
    top.Destroy();
    for (const Made::Entry& entry : made.entries)
        entry.component->Wake();
}

SceneObject& Blueprint::Make(Transform* parent, Made& made) const
{
    // Which keys of a file nobody reads shows once all its components have read theirs.
    std::optional<JsonMistakes> mistakes;
    // This has to exist before Build, whose lookups count as reading a key too.
    if (JsonMistakes::IsNew(Name()))
        mistakes.emplace();

    SceneObject& top = SceneObject::Create({}, parent);
    made.open.push_back(this);
    Build(mTree, top, top, 0, made);
    // A model's entries are listed before those of the node that includes it. If the model gives a
    // scale of 2 and the node one of 3, the 3 is read last and stays.
    for (const Made::Entry& entry : made.entries)
    {
        const JsonMistakes::File file(entry.source->Name());
        ReadFields(*entry.component, *entry.fields, *entry.top);
    }
    if (mistakes)
    {
        mistakes->Report(Name(), mTree);
        for (const auto& model : made.models)
            mistakes->Report(model->Name(), model->mTree);
    }

    // This comes after the fields, whose "enabled" could switch a component on again, and before
    // the callers wake anything. Components on inactive objects keep their state.
    for (const std::string& type : mDisabledTypes)
        for (const Made::Entry& entry : made.entries)
            if (ComponentTypes::Is(*entry.component, type) && IsActiveBelow(entry.component->Object(), top))
                entry.component->mEnabled = false;
    return top;
}

// Builds one node into an object that already exists: first its model, then its own name, layer
// and components, then its children. No fields are read here, only entries collected.
void Blueprint::Build(const JsonValue& node, SceneObject& object, SceneObject& top, int depth, Made& made)
{
    const Blueprint* const source = made.open.back();
    // Taken before the model is included, so the painting loop at the end covers the renderers of
    // the model, of this node and of its children. That loop appends to the list it walks through,
    // so it fixes its end beforehand and copies each entry. Outer nodes add their paint later, so
    // theirs is read last and wins over paint from further inside.
    const std::size_t firstEntry = made.entries.size();
    const std::string model = Json::Get(node, "model", std::string());
    if (!model.empty())
        Include(model, object, depth, made);
    // The defaults here are the object's present values, so a node that is silent about them keeps
    // what its model has set.
    object.SetName(Json::Get(node, "name", object.Name()));
    const int namedLayer = Layers::NameToLayer(Json::Get(node, "layer", std::string()));
    // A layer may be written as a name or as a number; the number is tried when no layer has that
    // name.
    object.SetLayer(namedLayer >= 0 ? namedLayer : Json::Get(node, "layer", object.Layer()));
    object.SetActive(Json::Get(node, "active", object.ActiveSelf()));

    // Within a UI element, one that says nothing of its place covers it.
    if (&object != &top && dynamic_cast<RectTransform*>(object.GetTransform().Parent()) &&
        !HasAny(node, {"anchor", "size", "at", "margin", "RectTransform", "components", "model", "shapes", "position"}))
        object.AddComponent<RectTransform>().Fill();

    ForEachComponent(node,
                     [&](std::string_view type, const JsonValue& json)
                     {
                         // An existing component gets these fields on top of its own. Without a
                         // model, other types are created anew each time, so a node may list two
                         // components of one type.
                         const bool mayExist =
                             !model.empty() || type == TypeName<Transform>() || type == MeshRendererType;
                         if (Component* const existing = mayExist ? object.GetComponent(type) : nullptr)
                             made.entries.push_back({existing, &json, source, &top});
                         else if (auto component = ComponentTypes::Create(type))
                         {
                             // The pointer is noted before the move, which leaves `component`
                             // empty.
                             made.entries.push_back({component.get(), &json, source, &top});
                             object.Attach(std::move(component));
                         }
                         else
                             JsonMistakes::Ignore(json);
                     });

    // Included models raise the depth as well, so nesting of either kind counts towards the same
    // limit. Children beyond it are left out.
    if (depth < MostLevels)
        ForEach(node, "children",
                [&](const JsonValue& child)
                { Build(child, SceneObject::Create({}, &object.GetTransform()), top, depth + 1, made); });

    // An object without shapes of its own paints those below it.
    if (!Json::Find(node, "shapes") &&
        HasAny(node, {"color", "material", "castShadows", "receiveShadows", "sortingOrder"}))
        for (std::size_t i = firstEntry, end = made.entries.size(); i < end; ++i)
            if (const auto entry = made.entries[i];
                !entry.isPaint && ComponentTypes::Is(*entry.component, MeshRendererType))
                made.entries.push_back({entry.component, &node, source, &top, true});
}

void Blueprint::Include(const std::string& path, SceneObject& object, int depth, Made& made)
{
    const auto model = AssetSource::Load<Blueprint>(path);
    if (!model)
    {
        // A renderer without a mesh shows a stand-in.
        static const JsonValue nothing;
        // The entry keeps a pointer to its JSON until the fields are read, so the empty value is
        // static.
        auto standIn = ComponentTypes::Create(MeshRendererType);
        made.entries.push_back({standIn.get(), &nothing, made.open.back(), &object});
        object.Attach(std::move(standIn));
    }
    else if (std::ranges::find(made.open, model.get()) != made.open.end())
        Console::Write(LogLevel::Error, "The model " + path + " holds itself");
    else
    {
        // Entries point into the model's tree, so it is held until Make and its callers are done.
        made.models.push_back(model);
        // Open only while it is being built: the same model may stand twice side by side, but not
        // within itself.
        made.open.push_back(model.get());
        // The object is also passed as `top`, so the model's fields are read relative to the
        // model's own root.
        Build(model->mTree, object, object, depth + 1, made);
        made.open.pop_back();
    }
}

void Blueprint::ReadFields(Component& component, const JsonValue& json, SceneObject& top) const
{
    component.mEnabled = Json::Get(json, "enabled", component.mEnabled);
    // A bad value costs only this component the rest of its fields; what was read before the error
    // stays, and the other components are still read.
    try
    {
        Fields fields(json, top, &mAssets);
        component.Describe(fields);
    }
    catch (const std::exception& error)
    {
        JsonMistakes::Ignore(json);
        Console::Write(LogLevel::Error, "A component of " + component.Object().Name() + JsonMistakes::In() +
                                            " has a value that does not fit: " + error.what() + " in " +
                                            Json::Write(json));
    }
}

// Puts an existing transform back to where this blueprint and its chain of models place it,
// without building anything.
void Blueprint::Place(Transform& transform) const
{
    // The outermost description is read last.
    std::vector<std::shared_ptr<Blueprint>> models;
    std::vector<const JsonValue*> nodes{&mTree};
    // The front node is the innermost so far. If A includes B and B includes C, the nodes end up
    // as C, B, A, while `models` keeps the trees alive that they point into.
    while (auto model = AssetSource::Load<Blueprint>(Json::Get(*nodes.front(), "model", std::string())))
    {
        // A model that is already in the chain would repeat it forever.
        if (std::ranges::find(nodes, &model->Description()) != nodes.end())
            break;
        nodes.insert(nodes.begin(), &model->Description());
        models.push_back(std::move(model));
    }

    // Fields that no description mentions would otherwise keep their present values.
    transform.ResetPlacement();
    for (const JsonValue* const node : nodes)
        ForEachComponent(*node,
                         [&](std::string_view type, const JsonValue& json)
                         {
                             if (ComponentTypes::Is(transform, type))
                                 ReadFields(transform, json, transform.Object());
                         });
}

bool Blueprint::HasActive(std::string_view type) const
{
    std::set<std::string> seen;
    return HasActiveComponent(mTree, type, 0, seen);
}

// Takes effect in later calls of Make; objects that were already built do not change.
void Blueprint::Disable(std::string_view type)
{
    if (std::ranges::find(mDisabledTypes, type) == mDisabledTypes.end())
        mDisabledTypes.emplace_back(type);
}

} // namespace brigade
