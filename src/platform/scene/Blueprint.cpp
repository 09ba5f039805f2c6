#include "platform/scene/Blueprint.h"

#include "core/Console.h"
#include "platform/scene/ComponentTypes.h"
#include "platform/scene/Fields.h"
#include "platform/scene/RectTransform.h"

#include <exception>
#include <stdexcept>
#include <string>

namespace brigade
{
namespace
{

/// More levels than any model has: a damaged file must not exhaust the stack.
constexpr int MostLevels = 200;

/// Node is a JsonValue, constant or not, and so are the elements that the visitor gets.
template <class Node, class Visitor>
void ForEach(Node& node, std::string_view list, const Visitor& visit)
{
    auto* const elements = const_cast<Node*>(Json::Find(node, list));
    if (elements && elements->IsArray())
        for (Node& element : elements->GetArray())
            visit(element);
}

/// Visits the components of a type that are on active objects.
template <class Node, class Visitor>
void ForEachActive(Node& node, std::string_view type, const Visitor& visit, int depth = 0)
{
    if (!Json::Get(node, "active", true) || depth > MostLevels)
        return;
    ForEach(node, "components",
            [&](Node& component)
            {
                if (Json::Get(component, "type", std::string()) == type)
                    visit(component);
            });
    ForEach(node, "children", [&](Node& child) { ForEachActive(child, type, visit, depth + 1); });
}

} // namespace

std::shared_ptr<Blueprint> Blueprint::Parse(std::string_view text)
{
    auto tree = Json::Parse(text);
    if (!tree)
        throw std::runtime_error("a blueprint is not JSON");
    auto blueprint = std::make_shared<Blueprint>();
    blueprint->mTree = std::move(*tree);
    return blueprint;
}

std::shared_ptr<Blueprint> Blueprint::Of(SceneObject& object)
{
    auto blueprint = std::make_shared<Blueprint>();
    static_cast<JsonValue&>(blueprint->mTree) = Describe(object, object, blueprint->mTree.GetAllocator());
    return blueprint;
}

JsonValue Blueprint::Describe(SceneObject& object, SceneObject& top, JsonDocument::AllocatorType& allocator)
{
    JsonValue components(rapidjson::kArrayType);
    for (const auto& component : object.mComponents)
    {
        const std::string_view type = ComponentTypes::NameOf(*component);
        if (type.empty() || !component->IsAlive())
            continue;
        JsonValue json(rapidjson::kObjectType);
        json.AddMember("type", Json::Text(type, allocator), allocator);
        json.AddMember("enabled", component->Enabled(), allocator);
        Fields fields(json, allocator, top);
        component->Describe(fields);
        components.PushBack(json, allocator);
    }

    JsonValue children(rapidjson::kArrayType);
    const Transform& transform = object.GetTransform();
    for (int i = 0; i < transform.ChildCount(); ++i)
        children.PushBack(Describe(transform.GetChild(i)->Object(), top, allocator), allocator);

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
    SceneObject& top = Build(mTree, parent, 0, made);
    ReadFields(top, made);
    for (const auto& [component, json] : made)
        component->Wake();
    return top;
}

void Blueprint::InstantiateScene() const
{
    Made made;
    SceneObject& top = Build(mTree, nullptr, 0, made);
    ReadFields(top, made);
    while (Transform* const child = top.GetTransform().GetChild(0))
        child->SetParent(nullptr, false);
    top.Destroy();
    for (const auto& [component, json] : made)
        component->Wake();
}

SceneObject& Blueprint::Build(const JsonValue& node, Transform* parent, int depth, Made& made)
{
    SceneObject& object = SceneObject::Create(Json::Get(node, "name", std::string()), parent);
    object.SetLayer(Json::Get(node, "layer", 0));
    object.SetActive(Json::Get(node, "active", true));

    ForEach(node, "components",
            [&](const JsonValue& json)
            {
                const std::string type = Json::Get(json, "type", std::string());
                if (type == TypeName<Transform>())
                    made.emplace_back(&object.GetTransform(), &json);
                else if (auto component = ComponentTypes::Create(type))
                {
                    made.emplace_back(component.get(), &json);
                    object.Attach(std::move(component));
                }
            });

    if (depth < MostLevels)
        ForEach(node, "children",
                [&](const JsonValue& child) { Build(child, &object.GetTransform(), depth + 1, made); });
    return object;
}

void Blueprint::ReadFields(SceneObject& top, const Made& made)
{
    for (const auto& [component, json] : made)
    {
        component->mEnabled = Json::Get(*json, "enabled", true);
        try
        {
            Fields fields(*json, top);
            component->Describe(fields);
        }
        catch (const std::exception& error)
        {
            Console::Write(LogLevel::Error, "A component of " + component->Object().Name() +
                                                " has a value that does not fit: " + error.what() + " in " +
                                                Json::Write(*json));
        }
    }
}

void Blueprint::Place(Transform& transform) const
{
    transform.ResetPlacement();
    ForEach<const JsonValue>(mTree, "components",
                             [&](const JsonValue& json)
                             {
                                 if (ComponentTypes::Is(transform, Json::Get(json, "type", std::string())))
                                     ReadFields(transform.Object(), {{&transform, &json}});
                             });
}

bool Blueprint::HasActive(std::string_view type) const
{
    bool has = false;
    ForEachActive<const JsonValue>(mTree, type, [&](const JsonValue&) { has = true; });
    return has;
}

void Blueprint::Disable(std::string_view type)
{
    ForEachActive<JsonValue>(mTree, type,
                             [this](JsonValue& component)
                             {
                                 component.RemoveMember("enabled");
                                 component.AddMember("enabled", false, mTree.GetAllocator());
                             });
}

} // namespace brigade
