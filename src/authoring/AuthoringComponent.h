#pragma once

#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

#include <span>

namespace brigade
{

/// The lines with which a map editor shows a selected object.
class Gizmos
{
public:
    virtual ~Gizmos() = default;

    virtual void DrawLine(Vector3 from, Vector3 to) = 0;
    /// A box in the space of a transform.
    virtual void DrawWireCube(const Transform& space, Vector3 center, Vector3 size) = 0;
    virtual void DrawWireSphere(Vector3 center, float radius) = 0;
    /// Three vertex indices for each triangle.
    virtual void DrawWireMesh(std::span<const Vector3> vertices, std::span<const int> triangles) = 0;
};

/// Values that a map editor places on the objects of a kitchen scene and exports to the map file. A battle reads only
/// that file; nothing in the game calls the editor's hooks.
class AuthoringComponent : public Component
{
public:
    using SceneObjects = std::vector<Handle<SceneObject>>;

    /// The editor has added or reset the component.
    virtual void Reset() {}
    /// The editor has changed a value.
    virtual void OnValidate() {}
    /// The object is selected in the editor.
    virtual void OnDrawGizmosSelected(Gizmos& /*gizmos*/) {}
};

/// Makes the authoring components known to scenes. Once, before the first kitchen scene loads.
void RegisterAuthoringComponents();

} // namespace brigade
