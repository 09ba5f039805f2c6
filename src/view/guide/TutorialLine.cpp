#include "view/guide/TutorialLine.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "platform/render/MeshRenderer.h"
#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"
#include "view/guide/Parabola.h"

#include <algorithm>
#include <array>
#include <numeric>

namespace brigade
{

void TutorialLine::Describe(Fields& fields)
{
    fields("length", length);
}

void TutorialLine::Update()
{
    const MoveableManager& objects = *MoveableManager::Instance();
    const AbstractMoveable* const target = objects.GetMoveable(mTarget);
    if (target && objects.GetSelfPlayer())
        Draw(objects.GetSelfPlayer()->Position().GetVector(), target->Position().GetVector());
}

void TutorialLine::Draw(Vector3 start, Vector3 end)
{
    if (length <= 0)
        return;

    // A line along Z stays straight; the bend grows over the first two units across.
    const float bend = std::min(1.0f, std::abs(end.x - start.x) / 2) * 0.033f;
    std::array<Vector3, 10> points;
    Parabola::ParabolaAlgorithm(start, end, start.x > end.x ? -1 : 1, bend).GetTrajectory(points);

    constexpr float MostDashes = 100; // of a segment
    mVertices.clear();
    mUvs.clear();
    AddToMesh(points[0], Normalized(points[1] - points[0]));

    // Each segment starts as far back as the last dash lies, which keeps the spacing even.
    float rest = 0;
    for (size_t index = 1; index < points.size(); ++index)
    {
        const Vector3 direction = Normalized(points[index] - points[index - 1]);
        Vector3 dash = points[index - 1] - direction * rest;
        const float dashes = std::min(MostDashes, Length(points[index] - dash) / length);
        for (int count = static_cast<int>(dashes); count > 0; --count)
        {
            dash = dash + direction * length;
            AddToMesh(dash, direction);
        }
        rest = Length(points[index] - dash);
    }
    ApplyMesh();
}

void TutorialLine::AddToMesh(Vector3 pathPoint, Vector3 direction)
{
    const Vector3 ahead = direction * (length / 2);
    const Vector3 left{-ahead.z, ahead.y, ahead.x};
    const Vector3 frontLeft = pathPoint + ahead + left;
    const Vector3 backRight = pathPoint - ahead - left;

    // Both triangles are wound clockwise, seen from above.
    mVertices.insert(mVertices.end(),
                     {frontLeft, pathPoint + ahead - left, backRight, frontLeft, backRight, pathPoint - ahead + left});
    mUvs.insert(mUvs.end(), {{0, 0}, {0, 1}, {1, 1}, {0, 0}, {1, 1}, {1, 0}});
}

void TutorialLine::ApplyMesh()
{
    const Transform* const child = GetTransform().GetChild(0);
    MeshRenderer* const renderer = child ? child->GetComponent<MeshRenderer>() : nullptr;
    if (!renderer)
        return;

    mIndices.resize(mVertices.size());
    std::iota(mIndices.begin(), mIndices.end(), 0);
    Mesh& mesh = *renderer->OwnMesh();
    mesh.SetVertices(mVertices);
    mesh.SetUVs(mUvs);
    mesh.SetTriangles(mIndices);
}

} // namespace brigade
