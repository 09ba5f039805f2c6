#pragma once

#include "authoring/AuthoringComponent.h"

namespace brigade
{

/// The size of a station, an item or a mover, in the object's space.
class MapDataDtmCollider : public AuthoringComponent
{
public:
    Vector3 center;

protected:
    void Describe(Fields& fields) override { fields("Center", center); }
};

/// A box.
class MapDataDtmBoxCollider final : public MapDataDtmCollider
{
public:
    Vector3 size{1, 1, 1};
    FPVector fixWorldSize;
    FPVector fixWorldPos;
    FPVector fixSize;

    /// The least extent of a station.
    static constexpr float MinValue = 0.6F;

    void Reset() override { OnValidate(); }
    void OnValidate() override;
    void OnDrawGizmosSelected(Gizmos& gizmos) override;

private:
    void Describe(Fields& fields) override
    {
        MapDataDtmCollider::Describe(fields);
        fields("Size", size);
        fields("FixWorldSize", fixWorldSize);
        fields("FixWorldPos", fixWorldPos);
        fields("FixSize", fixSize);
    }
};

/// An upright capsule.
class MapDataDtmCapsuleCollider final : public MapDataDtmCollider
{
public:
    FP height = 2;
    FP radius = FP::Half;

private:
    void Describe(Fields& fields) override
    {
        MapDataDtmCollider::Describe(fields);
        fields("Height", height);
        fields("Radius", radius);
    }
};

/// A rectangle on the floor.
class MapDataDtmPlaneCollider final : public MapDataDtmCollider
{
public:
    Vector2 size{5, 5}; ///< half of its extents

    /// Four triangles around the centre.
    struct Mesh
    {
        std::vector<Vector3> vertices;
        std::vector<int> triangles;
        std::vector<Vector3> normals;
    };

    // In the scene, as of the last GenerateMesh.
    Mesh mesh;
    Vector3 leftUp, leftDown, rightUp, rightDown;
    Vector3 normalPoint; ///< two units above the centre

    void GenerateMesh();
    void OnDrawGizmosSelected(Gizmos& gizmos) override;

private:
    void Describe(Fields& fields) override
    {
        MapDataDtmCollider::Describe(fields);
        fields("Size", size);
    }
};

/// A sphere.
class MapDataDtmSphereCollider final : public MapDataDtmCollider
{
public:
    float radius = 1;

    /// The radius under the object's largest scale.
    FP GetWorldRadius() const;
    /// The largest component without its sign.
    static float GetMaxElement(Vector3 vector);
    void OnDrawGizmosSelected(Gizmos& gizmos) override;

private:
    void Describe(Fields& fields) override
    {
        MapDataDtmCollider::Describe(fields);
        fields("Radius", radius);
    }
};

} // namespace brigade
