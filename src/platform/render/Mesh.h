#pragma once

#include "platform/assets/Asset.h"
#include "platform/io/Json.h"
#include "platform/render/Color32.h"
#include "platform/render/GpuResource.h"
#include "platform/scene/Affine.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

namespace brigade
{

/// What is drawn on a surface by its place in the world.
enum class Pattern : std::uint8_t
{
    None,
    Grain,
    Gingham,
    Bricks,
    Lawn,
    Planks
};

/// How a surface looks.
struct Finish
{
    Color32 color;
    std::uint8_t gloss = 25;
    std::uint8_t glow = 0; ///< how little light and shadow matter
    Pattern pattern = Pattern::None;
    bool isTinted = true; ///< whether the material's "_Color" multiplies its own
};

struct Vertex
{
    Vector3 position;
    Vector3 normal{0, 1, 0};
    Vector2 uv{};
    Finish finish{};
};

/// A list of triangles, whose fronts are wound clockwise.
class Mesh : public Asset, public GpuResource
{
public:
    struct Sphere
    {
        Vector3 centre;
        float radius = 0;
    };

    /// Makes one of a list of shapes: see ShapeReader.
    static std::shared_ptr<Mesh> Read(const JsonValue& shapes);

    /// The lower level of detail, for what is far away; the mesh itself when there is none. Made when it is first asked
    /// for.
    const Mesh& LowDetail() const;
    void SetLowDetail(std::function<Mesh()> make);

    /// The plain cube that is drawn in place of a missing mesh.
    static const Mesh& StandIn();

    const std::vector<Vertex>& Vertices() const { return mVertices; }

    /// Three for each triangle; all are within the vertices.
    const std::vector<std::uint32_t>& Indices() const { return mIndices; }

    /// Holds all vertices.
    const Sphere& Bounds() const;

    /// Whether some of it is not opaque.
    bool IsTranslucent() const { return mIsTranslucent; }

    /// A bit for each Pattern on it.
    unsigned Patterns() const { return mPatterns; }

    /// Empties it and keeps its memory, so that rebuilding it every frame allocates nothing.
    void Clear();

    /// Replaces the vertices by white ones that face up; the triangles go too.
    void SetVertices(std::span<const Vector3> positions);

    /// Gives the first vertices their texture coordinates.
    void SetUVs(std::span<const Vector2> uvs);

    /// Replaces the triangles. One with a corner that is no vertex is left out.
    void SetTriangles(std::span<const int> indices);

    /// Returns the index of the new vertex.
    int AddVertex(const Vertex& vertex);
    void AddTriangle(int a, int b, int c);

    /// Adds a transformed copy of another mesh, all in one finish.
    void Append(const Mesh& other, const Affine& placement, Finish finish);

private:
    void NoteFinish(Finish finish);

    std::vector<Vertex> mVertices;
    std::vector<std::uint32_t> mIndices;
    mutable std::function<Mesh()> mMakeLowDetail;
    mutable std::shared_ptr<const Mesh> mLowDetail;
    bool mIsTranslucent = false;
    unsigned mPatterns = 0;
    mutable Sphere mBounds;
    mutable std::uint64_t mBoundsRevision = 0;
};

} // namespace brigade
