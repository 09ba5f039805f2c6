/*
 * Walks a JSON description and appends each shape it names to one mesh, working out placement and
 * finish on the way down. ReadShapes starts at a list and ReadModel at a node, but both use the
 * same recursion: AddList, AddCopies and AddContent handle entries, AddNode handles nodes, and
 * AddModel leads from either into another file. What one entry changes in its Context does not
 * reach its siblings, while the entry count is shared by the whole walk.
 */
#include "platform/render/ShapeReader.h"

#include "core/Console.h"
#include "platform/device/Device.h"
#include "platform/io/JsonMistakes.h"
#include "platform/render/Shapes.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/Fields.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <functional>
#include <stdexcept>
#include <utility>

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

// Overrides what the entry names and keeps the rest of the inherited finish. When both colour keys
// are there, "tint" is read last and wins.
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

} // namespace

// Holds all that a shape needs to be built again after the JSON is gone: make captures its sizes
// by value.
struct ShapeReader::Part
{
    std::function<Mesh(int sides)> make{};
    int sides = 0;    ///< only of round shapes
    int lowSides = 0; ///< at the low level of detail
    Affine placement{};
    Finish finish{};
};

// Defined here because destroying the vector of parts needs the complete Part.
ShapeReader::ShapeReader() = default;
ShapeReader::~ShapeReader() = default;

std::shared_ptr<Mesh> ShapeReader::ReadShapes(const JsonValue& shapes)
{
    ShapeReader reader;
    reader.AddList(shapes, {});
    // Only shapes that would lose sides count: a usual 20 becomes 14, while a box has 0 at both
    // levels. Without such a shape, the second mesh would equal the first.
    const auto isRound = [](const Part& part) { return part.lowSides < part.sides; };
    if (Device::Current().hasSoftwareGraphics && std::ranges::any_of(reader.mParts, isRound))
        reader.mMesh->SetLowDetail(
            [parts = std::move(reader.mParts)]
            {
                Mesh mesh;
                for (const Part& part : parts)
                    mesh.Append(part.make(part.lowSides), part.placement, part.finish);
                return mesh;
            });
    return reader.mMesh;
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
    // The depth stops a model that names itself after 40 levels; the entries stop a walk that is
    // too wide. Once full, it stays full, and the error is written once.
    if (!mIsFull && (++mEntries > MostEntries || context.depth > MostLevels || mMesh->Vertices().size() > MostVertices))
    {
        mIsFull = true;
        Console::Write(LogLevel::Error, "A mesh has too many shapes, or holds itself");
    }
    return !mIsFull;
}

void ShapeReader::AddList(const JsonValue& shapes, const Context& context)
{
    JsonMistakes::Ignore(shapes);
    for (const JsonValue& shape : shapes.GetArray())
    {
        // Caught per entry, so that its siblings are still read. A nested list catches its own, so
        // one bad child does not cost its group the rest.
        try
        {
            // The keys are checked before anything is added, so an unknown one leaves out the
            // whole entry.
            for (const auto& member : shape.GetObject())
                if (std::ranges::find(ShapeKeys, member.name.GetString()) == std::end(ShapeKeys))
                    throw std::runtime_error(std::string("there is no key ") + member.name.GetString());
            AddCopies(shape, context);
        }
        catch (const std::exception& error)
        {
            Console::Write(LogLevel::Error, "A shape" + JsonMistakes::In() + " cannot be read: " + error.what() +
                                                " in " + Json::Write(shape));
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

    // A repeat of 0 adds nothing. Room is asked for at every copy, so a huge count ends too.
    for (int copy = 0, count = ShapeValue(shape, "repeat", 1); copy < count && HasRoom(context); ++copy)
    {
        // Step and spin are applied after the entry's own placement, about the group's origin:
        // with position (1, 0, 0), spin (0, 90, 0) and repeat 4, the copies stand in a circle of
        // radius 1.
        const Affine placed = Affine::Of(step * copy, FromEuler(spin * copy)) * own;
        context.placement = around * placed;
        AddContent(shape, context);
        if (isMirrored)
        {
            // Mirrored in the group's space after placing: what stands at x = 0.3 gets a twin at x
            // = -0.3.
            context.placement = around * Affine::Of({}, {}, {-1, 1, 1}) * placed;
            AddContent(shape, context);
        }
    }
}

void ShapeReader::AddContent(const JsonValue& shape, const Context& context)
{
    if (Part part = PartOf(shape, context); part.make)
        AddPart(std::move(part));
    if (const JsonValue* const shapes = Json::Find(shape, "shapes"))
        AddList(*shapes, context);
    if (const JsonValue* const path = Json::Find(shape, "model"))
    {
        Context inner = context;
        // With a colour here, AddNode passes over the colours of the model's nodes. Shapes in it
        // that name their own still keep it.
        inner.isColorFixed = Json::Find(shape, "color") || Json::Find(shape, "tint");
        AddModel(*path, inner);
    }
}

ShapeReader::Part ShapeReader::PartOf(const JsonValue& shape, const Context& context)
{
    Part part{.placement = context.placement, .finish = context.finish};
    const auto has = [&](std::string_view key) { return Json::Find(shape, key) != nullptr; };
    const auto setSides = [&](float radius)
    {
        // Small shapes get fewer sides: most of a kitchen's triangles would be smaller than a pixel.
        const Affine& placement = context.placement;
        // The radius counts as it ends up in the mesh: 0.1 under a scale of 2 is 0.2, which gives
        // 16 sides.
        const float size = radius * std::max(Length(placement.x), Length(placement.z));
        const int usual = size > 0.25f ? 20 : size > 0.15f ? 16 : size > 0.08f ? 12 : size > 0.035f ? 8 : 6;
        part.sides = std::clamp<int>(std::lround(ShapeValue<float>(shape, "sides", usual)), 3, 128);

        // What was given few sides is meant to have corners.
        const int fewest = has("sides") ? std::min(part.sides, 8) : 3;
        // With 20 sides this gives 14. A given 6 stays 6, since fewest is then 6, instead of
        // dropping to 4.
        part.lowSides = std::max<int>(fewest, std::lround(0.7f * part.sides));
    };

    // The first of these keys that is found decides, so an entry that names two shapes gives only
    // the one tested earlier.
    if (has("box"))
        part.make = [size = ShapeValue<Vector3>(shape, "box"), radius = ShapeValue(shape, "round", 0.03f)](int)
        { return Shapes::Box(size, radius); };
    else if (has("quad"))
        part.make = [size = ShapeValue<Vector2>(shape, "quad")](int) { return Shapes::Quad(size); };
    else if (has("prism"))
        part.make = [corners = ShapeValue<std::vector<Vector2>>(shape, "prism"),
                     depth = ShapeValue(shape, "depth", 0.05f)](int) { return Shapes::Prism(corners, depth); };
    else if (has("ball"))
    {
        const auto radii = ShapeValue<Vector3>(shape, "ball");
        // The radii go into the placement because Ball makes a unit sphere. setSides still
        // measures with the context's placement, so they count once.
        part.placement = part.placement * Affine::Of({}, {}, radii);
        setSides(std::max({radii.x, radii.y, radii.z}));
        part.make = Shapes::Ball;
    }
    else if (has("disc"))
    {
        const auto size = ShapeValue<Vector2>(shape, "disc");
        setSides(size.x);
        part.make = [size](int sides) { return Shapes::Disc(size.x, size.y, sides); };
    }
    else if (has("cone"))
    {
        const auto [radius, height] = ShapeValue<Vector2>(shape, "cone");
        setSides(radius);
        // The rim is given twice for a sharp edge. A straight side would be at 0.08 of the radius
        // here; 0.1 blunts the tip a little.
        const std::vector<Vector2> profile = {
            {0, 0}, {radius, 0}, {radius, 0}, {radius * 0.1f, height * 0.92f}, {0, height}};
        part.make = [profile](int sides) { return Shapes::Lathe(profile, sides); };
    }
    else if (has("ring"))
    {
        const auto size = ShapeValue<Vector2>(shape, "ring");
        setSides(size.x + size.y);
        part.make = [size](int sides) { return Shapes::Ring(size.x, size.y, sides); };
    }
    else if (has("capsule"))
    {
        const auto radius = ShapeValue<float>(shape, "capsule");
        const auto from = ShapeValue<Vector3>(shape, "from");
        const Vector3 way = ShapeValue<Vector3>(shape, "to") - from;
        // Capsule grows along +Y: the quarter turn about x lays it along +Z, and LookRotation then
        // points +Z along the way.
        part.placement = part.placement * Affine::Of(from, LookRotation(way) * FromEuler({90, 0, 0}));
        setSides(radius);
        part.make = [radius, length = Length(way)](int sides) { return Shapes::Capsule(radius, length, sides); };
    }
    else if (has("lathe"))
    {
        auto profile = ShapeValue<std::vector<Vector2>>(shape, "lathe");
        float widest = 0;
        for (const Vector2 point : profile)
            widest = std::max(widest, point.x);
        setSides(widest);
        part.make = [profile = std::move(profile)](int sides) { return Shapes::Lathe(profile, sides); };
    }
    return part;
}

void ShapeReader::AddPart(Part part)
{
    mMesh->Append(part.make(part.sides), part.placement, part.finish);
    mParts.push_back(std::move(part));
}

void ShapeReader::AddModel(const JsonValue& path, Context context)
{
    if (const auto model = AssetSource::Load<Blueprint>(path.Get<std::string>()))
    {
        const JsonMistakes::File file(model->Name());
        AddNode(model->Description(), context);
    }
    else
        AddPart({.make = [](int) { return Mesh::StandIn(); }, .placement = context.placement});
}

void ShapeReader::AddNode(const JsonValue& node, Context context)
{
    ++context.depth;
    if (!Json::Get(node, "active", true) || !HasRoom(context))
        return JsonMistakes::Ignore(node);
    context.placement = context.placement * PlacementOf(node);

    const JsonValue* const shapes = Json::Find(node, "shapes");
    Context own = context;
    if (Json::Find(node, "color") && !context.isColorFixed)
    {
        own.finish = FinishOf(node, context.finish);
        own.isColorFixed = true;
    }
    if (shapes)
        AddList(*shapes, own);

    // Beside shapes, a node's colour is for those alone; without them it passes to the model and
    // the children, where it overrides theirs.
    const Context& below = shapes ? context : own;
    if (const JsonValue* const path = Json::Find(node, "model"))
        AddModel(*path, below);
    if (const JsonValue* const children = Json::Find(node, "children"))
        for (const JsonValue& child : children->GetArray())
            AddNode(child, below);
}

} // namespace brigade
