#pragma once

#include "platform/assets/Asset.h"
#include "platform/io/Json.h"
#include "platform/scene/SceneObject.h"

#include <memory>
#include <string_view>
#include <utility>
#include <vector>

namespace brigade
{

/// A tree of scene objects that can be made again and again: the models and the scenes of the bundles.
///
///     {
///       "name": "Pot", "layer": 8, "active": true,
///       "components": [{"type": "Transform", "position": [0, 1, 0]}, {"type": "ParticleSystem", "enabled": false}],
///       "children": [{"name": "Lid"}]
///     }
///
/// Everything but the types may be left out. The other members of a component are the Fields of its class. The top of a
/// scene stands for the scene itself: only its children become objects.
class Blueprint : public Asset
{
public:
    /// Reads a description. Throws when the text is not JSON.
    static std::shared_ptr<Blueprint> Parse(std::string_view text);

    /// Describes a living object with everything below it.
    static std::shared_ptr<Blueprint> Of(SceneObject& object);

    /// Makes the objects, below `parent` or at the top of the active scene. Their components wake when all are in
    /// place. What cannot be read is logged and left out.
    SceneObject& Instantiate(Transform* parent = nullptr) const;

    /// Makes the objects of a scene.
    void InstantiateScene() const;

    /// Gives an object the local placement of the top of this tree.
    void Place(Transform& transform) const;

    /// Whether a component of that type is on an active object of the tree.
    bool HasActive(std::string_view type) const;

    /// Switches the components of that type off which are on active objects of the tree. Copies made from now on have
    /// them so.
    void Disable(std::string_view type);

private:
    /// The components that were made, and what the blueprint says of them.
    using Made = std::vector<std::pair<Component*, const JsonValue*>>;

    static SceneObject& Build(const JsonValue& node, Transform* parent, int depth, Made& made);
    static void ReadFields(SceneObject& top, const Made& made);
    static JsonValue Describe(SceneObject& object, SceneObject& top, JsonDocument::AllocatorType& allocator);

    JsonDocument mTree;
};

} // namespace brigade
