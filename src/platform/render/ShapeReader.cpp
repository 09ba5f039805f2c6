#include "platform/render/ShapeReader.h"

#include "core/Console.h"
#include "platform/device/Device.h"
#include "platform/render/Shapes.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/Fields.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <stdexcept>

namespace brigade
{

namespace
{

constexpr std::string_view ShapeKeys[] = {
    "box",    "ball",  "disc",  "cone",  "ring", "capsule", "lathe",    "quad",     "prism", "shapes",
    "model",  "round", "sides", "from",  "to",   "depth",   "position", "rotation", "scale", "mirror",
    "repeat", "step",  "spin",  "color", "tint", "gloss",   "glow",     "pattern",  "name"};

template <class T>
T ShapeValue(const JsonValue& shape, std::string_view key, T value = {})
{
    Fields{shape}(key, value);
    return value;
}

Affine PlacementOf(const JsonValue& shape)
{
    return Affine::Of(ShapeValue<Vector3>(shape, "position"), FromEuler(ShapeValue<Vector3>(shape, "rotation")),
                      ShapeValue<Vector3>(shape, "scale", {1, 1, 1}));
}

Finish FinishOf(const JsonValue& shape, Finish finish)
{
    for (const std::string_view key : {"color", "tint"})
    {
        if (Json::Find(shape, key))
        {
            finish.color = Color32::Of(ShapeValue<Color>(shape, key));
            finish.isTinted = key == "tint";
        }
    }
    finish.gloss = Color32::ToByte(ShapeValue(shape, "gloss", finish.gloss / 255.0f));
    finish.glow = Color32::ToByte(ShapeValue(shape, "glow", finish.glow / 255.0f));
    Fields{shape}("pattern", finish.pattern, {"none", "grain", "gingham", "bricks", "lawn", "planks"});
    return finish;
}

/// The mesh of the one shape that the entry names, and its placement within the entry.
std::optional<Mesh> MakeShape(const JsonValue& shape, Affine& placement, float roundness)
{
    const auto has = [&](std::string_view key) { return Json::Find(shape, key) != nullptr; };

    // Small shapes get fewer sides: most of a kitchen's triangles would be smaller than a pixel.
    const float scale = std::max(Length(placement.x), Length(placement.z));
    const auto sides = [&](float radius)
    {
        const float size = radius * scale;
        const int usual = size > 0.25f ? 20 : size > 0.15f ? 16 : size > 0.08f ? 12 : size > 0.035f ? 8 : 6;
        return std::clamp<int>(std::lround(roundness * ShapeValue<float>(shape, "sides", usual)), 3, 128);
    };

    if (has("box"))
        return Shapes::Box(ShapeValue<Vector3>(shape, "box"), ShapeValue(shape, "round", 0.03f));
    if (has("quad"))
        return Shapes::Quad(ShapeValue<Vector2>(shape, "quad"));
    if (has("prism"))
        return Shapes::Prism(ShapeValue<std::vector<Vector2>>(shape, "prism"), ShapeValue(shape, "depth", 0.05f));
    if (has("ball"))
    {
        const auto radii = ShapeValue<Vector3>(shape, "ball");
        placement = placement * Affine::Of({}, {}, radii);
        return Shapes::Ball(sides(std::max({radii.x, radii.y, radii.z})));
    }
    if (has("disc"))
    {
        const auto [radius, height] = ShapeValue<Vector2>(shape, "disc");
        return Shapes::Disc(radius, height, sides(radius));
    }
    if (has("cone"))
    {
        const auto [radius, height] = ShapeValue<Vector2>(shape, "cone");
        const Vector2 profile[] = {{0, 0}, {radius, 0}, {radius, 0}, {radius * 0.1f, height * 0.92f}, {0, height}};
        return Shapes::Lathe(profile, sides(radius));
    }
    if (has("ring"))
    {
        const auto [radius, thickness] = ShapeValue<Vector2>(shape, "ring");
        return Shapes::Ring(radius, thickness, sides(radius + thickness));
    }
    if (has("capsule"))
    {
        const auto radius = ShapeValue<float>(shape, "capsule");
        const auto from = ShapeValue<Vector3>(shape, "from");
        const Vector3 way = ShapeValue<Vector3>(shape, "to") - from;
        placement = placement * Affine::Of(from, LookRotation(way) * FromEuler({90, 0, 0}));
        return Shapes::Capsule(radius, Length(way), sides(radius));
    }
    if (has("lathe"))
    {
        const auto profile = ShapeValue<std::vector<Vector2>>(shape, "lathe");
        float widest = 0;
        for (const Vector2 point : profile)
            widest = std::max(widest, point.x);
        return Shapes::Lathe(profile, sides(widest));
    }
    return std::nullopt;
}

} // namespace

std::shared_ptr<Mesh> ShapeReader::ReadShapes(const JsonValue& shapes)
{
    const auto read = [&](float roundness)
    {
        ShapeReader reader;
        reader.mRoundness = roundness;
        reader.AddList(shapes, {});
        return reader.mMesh;
    };
    auto mesh = read(1);
    if (Device::Current().hasSoftwareGraphics)
        mesh->SetCoarseCopy(read(0.7f));
    return mesh;
}

std::shared_ptr<Mesh> ShapeReader::ReadModel(const JsonValue& node)
{
    ShapeReader reader;
    reader.AddNode(node, {});
    return reader.mMesh;
}

bool ShapeReader::HasRoom(const Context& context)
{
    constexpr int MostEntries = 50'000;
    constexpr int MostLevels = 40;
    constexpr std::size_t MostVertices = 1'000'000;
    if (!mIsFull && (++mEntries > MostEntries || context.depth > MostLevels || mMesh->Vertices().size() > MostVertices))
    {
        mIsFull = true;
        Console::Write(LogLevel::Error, "A mesh has too many shapes, or holds itself");
    }
    return !mIsFull;
}

void ShapeReader::AddList(const JsonValue& shapes, const Context& context)
{
    for (const JsonValue& shape : shapes.GetArray())
    {
        try
        {
            for (const auto& member : shape.GetObject())
                if (std::ranges::find(ShapeKeys, member.name.GetString()) == std::end(ShapeKeys))
                    throw std::runtime_error(std::string("there is no key ") + member.name.GetString());
            AddCopies(shape, context);
        }
        catch (const std::exception& error)
        {
            Console::Write(LogLevel::Error,
                           std::string("A shape cannot be read: ") + error.what() + " in " + Json::Write(shape));
        }
    }
}

void ShapeReader::AddCopies(const JsonValue& shape, Context context)
{
    ++context.depth;
    context.finish = FinishOf(shape, context.finish);
    const Affine around = context.placement;
    const Affine own = PlacementOf(shape);
    const auto step = ShapeValue<Vector3>(shape, "step");
    const auto spin = ShapeValue<Vector3>(shape, "spin");
    const bool isMirrored = ShapeValue(shape, "mirror", false);

    for (int copy = 0, count = ShapeValue(shape, "repeat", 1); copy < count && HasRoom(context); ++copy)
    {
        const Affine placed = Affine::Of(step * copy, FromEuler(spin * copy)) * own;
        context.placement = around * placed;
        AddContent(shape, context);
        if (isMirrored)
        {
            context.placement = around * Affine::Of({}, {}, {-1, 1, 1}) * placed;
            AddContent(shape, context);
        }
    }
}

void ShapeReader::AddContent(const JsonValue& shape, const Context& context)
{
    Affine placement = context.placement;
    if (const auto mesh = MakeShape(shape, placement, mRoundness))
        mMesh->Append(*mesh, placement, context.finish);
    if (const JsonValue* const shapes = Json::Find(shape, "shapes"))
        AddList(*shapes, context);
    if (const JsonValue* const path = Json::Find(shape, "model"))
    {
        Context inner = context;
        inner.isColorFixed = Json::Find(shape, "color") || Json::Find(shape, "tint");
        AddModel(*path, inner);
    }
}

void ShapeReader::AddModel(const JsonValue& path, Context context)
{
    if (const auto model = AssetSource::Load<Blueprint>(path.Get<std::string>()))
        AddNode(model->Description(), context);
    else
        mMesh->Append(Mesh::StandIn(), context.placement, {});
}

void ShapeReader::AddNode(const JsonValue& node, Context context)
{
    ++context.depth;
    if (!Json::Get(node, "active", true) || !HasRoom(context))
        return;
    context.placement = context.placement * PlacementOf(node);

    const JsonValue* const shapes = Json::Find(node, "shapes");
    Context own = context;
    if (!context.isColorFixed && Json::Find(node, "color"))
    {
        own.finish = FinishOf(node, context.finish);
        own.isColorFixed = true;
    }
    if (shapes)
        AddList(*shapes, own);

    const Context& below = shapes ? context : own;
    if (const JsonValue* const path = Json::Find(node, "model"))
        AddModel(*path, below);
    if (const JsonValue* const children = Json::Find(node, "children"))
        for (const JsonValue& child : children->GetArray())
            AddNode(child, below);
}

} // namespace brigade
