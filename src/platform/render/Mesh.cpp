/*
 * Builds triangle meshes and tracks what renderers ask about them: bounds, translucency, patterns
 * and a lower level of detail. Changes to the geometry go through MarkChanged, whose revision
 * tells Bounds when to measure again. The low detail is built on the first request, not when it is
 * set.
 */
#include "platform/render/Mesh.h"

#include "platform/render/ShapeReader.h"
#include "platform/render/Shapes.h"

#include <algorithm>
#include <utility>

namespace brigade
{

std::shared_ptr<Mesh> Mesh::Read(const JsonValue& shapes)
{
    return ShapeReader::ReadShapes(shapes);
}

const Mesh& Mesh::LowDetail() const
{
    // The exchange empties the maker before it runs, so it is called once and later calls use the
    // stored mesh.
    if (const auto make = std::exchange(mMakeLowDetail, nullptr))
        mLowDetail = std::make_shared<Mesh>(make());
    return mLowDetail ? *mLowDetail : *this;
}

void Mesh::SetLowDetail(std::function<Mesh()> make)
{
    mMakeLowDetail = std::move(make);
    // The old result must go too, or LowDetail would still return it after the maker is set to
    // null.
    mLowDetail = nullptr;
}

const Mesh& Mesh::StandIn()
{
    static const Mesh cube = []
    {
        Mesh mesh;
        mesh.Append(Shapes::Box({0.5f, 0.5f, 0.5f}, 0.04f), Affine::Of({0, 0.25f, 0}), {});
        return mesh;
    }();
    return cube;
}

const Mesh::Sphere& Mesh::Bounds() const
{
    if (mBoundsRevision == Revision())
        return mBounds;
    mBoundsRevision = Revision();

    // Starting from a vertex instead of zero keeps the origin out of the box when the mesh lies
    // elsewhere. An empty mesh gets a sphere of radius 0.
    Vector3 low = mVertices.empty() ? Vector3{} : mVertices[0].position;
    Vector3 high = low;
    for (const Vertex& vertex : mVertices)
    {
        const Vector3 at = vertex.position;
        low = {std::min(low.x, at.x), std::min(low.y, at.y), std::min(low.z, at.z)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y), std::max(high.z, at.z)};
    }
    // The sphere surrounds the box, so it may be wider than needed: corners {0, 0, 0} and {2, 2,
    // 1} give the centre {1, 1, 0.5} and the radius 3 / 2 = 1.5.
    return mBounds = {Lerp(low, high, 0.5f), Length(high - low) / 2};
}

void Mesh::Clear()
{
    mVertices.clear();
    mIndices.clear();
    mIsTranslucent = false;
    mPatterns = 0;
    MarkChanged();
}

void Mesh::NoteFinish(Finish finish)
{
    // Both notes just accumulate until Clear resets them. Gingham, whose value is 2, sets the bit
    // 4.
    mIsTranslucent = mIsTranslucent || finish.color.a < 255;
    if (finish.pattern != Pattern::None)
        mPatterns |= 1u << static_cast<int>(finish.pattern);
}

void Mesh::SetVertices(std::span<const Vector3> positions)
{
    Clear();
    for (const Vector3 position : positions)
        mVertices.push_back({position});
}

void Mesh::SetUVs(std::span<const Vector2> uvs)
{
    // Surplus coordinates are ignored, and surplus vertices keep what they had.
    for (std::size_t i = 0; i < std::min(uvs.size(), mVertices.size()); ++i)
        mVertices[i].uv = uvs[i];
    MarkChanged();
}

void Mesh::SetTriangles(std::span<const int> indices)
{
    mIndices.clear();
    MarkChanged();
    // One or two indices left over at the end are dropped: 7 of them make two triangles.
    for (std::size_t i = 0; i + 2 < indices.size(); i += 3)
        AddTriangle(indices[i], indices[i + 1], indices[i + 2]);
}

int Mesh::AddVertex(const Vertex& vertex)
{
    mVertices.push_back(vertex);
    NoteFinish(vertex.finish);
    MarkChanged();
    return static_cast<int>(mVertices.size()) - 1;
}

void Mesh::AddTriangle(int a, int b, int c)
{
    // This check keeps the indices within the vertices, so vertices must be added before the
    // triangles that use them.
    if (std::min({a, b, c}) < 0 || std::max({a, b, c}) >= std::ssize(mVertices))
        return;
    for (const int corner : {a, b, c})
        mIndices.push_back(corner);
    MarkChanged();
}

void Mesh::Append(const Mesh& other, const Affine& placement, Finish finish)
{
    // The other mesh counts from 0: with 4 vertices here already, its index 2 becomes 6.
    const auto first = static_cast<std::uint32_t>(mVertices.size());
    for (const Vertex& vertex : other.mVertices)
        mVertices.push_back({placement.Point(vertex.position), placement.Normal(vertex.normal), vertex.uv, finish});
    NoteFinish(finish);

    // Mirroring reverses the winding. Taking the corners as 0, 2, 1 turns it back, so that fronts
    // stay clockwise.
    const int second = placement.Mirrors() ? 2 : 1;
    for (std::size_t i = 0; i < other.mIndices.size(); i += 3)
        for (const int corner : {0, second, 3 - second})
            mIndices.push_back(first + other.mIndices[i + corner]);
    MarkChanged();
}

} // namespace brigade
