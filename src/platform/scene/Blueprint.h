#pragma once

#include "platform/assets/Asset.h"
#include "platform/io/Json.h"
#include "platform/scene/SceneObject.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// A serialised tree of scene objects that can be instantiated: the models and the scenes of the bundles.
///
///     {
///       "name": "Pot", "layer": 8, "active": true, "position": [0, 1, 0],
///       "shapes": [{"disc": [0.3, 0.4], "color": "steel"}],
///       "ParticleSystem": {"enabled": false},
///       "components": [{"type": "AudioSource"}],
///       "children": [{"name": "Lid", "model": "Kitchen/Lid.model", "scale": 0.5}]
///     }
///
/// Everything may be left out. A component is a member with the name of its class, or an entry of "components"; its own
/// members are the Fields of the class. "position", "rotation" and "scale" are those of the transform; "anchor",
/// "size", "at" and "margin" are those of a RectTransform; "shapes" makes the object's members those of a MeshRenderer.
/// With "model" the object begins as a copy of another blueprint, which its other members change or add to. The top of
/// a scene stands for the scene itself: only its children become objects.
class Blueprint : public Asset
{
public:
    /// Parses the JSON; throws when it is malformed.
    static std::shared_ptr<Blueprint> Parse(std::string_view text);

    /// Serialises a living object with its descendants.
    static std::shared_ptr<Blueprint> Of(SceneObject& object);

    /// Instantiates the tree as a child of `parent` or as a root of the active scene. Awake runs when all objects
    /// exist. What cannot be read is logged and skipped.
    SceneObject& Instantiate(Transform* parent = nullptr) const;

    /// Instantiates the children of the root as a scene.
    void InstantiateScene() const;

    /// The text that it was read from.
    const JsonValue& Description() const { return mTree; }

    /// Gives an object the local placement of the top of this tree.
    void Place(Transform& transform) const;

    /// Whether a component of that type is on an active object of the tree.
    bool HasActive(std::string_view type) const;

    /// Disables the components of that type on active objects of the tree, for all later instances.
    void Disable(std::string_view type);

private:
    struct Made;

    SceneObject& Make(Transform* parent, Made& made) const;
    static void Build(const JsonValue& node, SceneObject& object, SceneObject& top, int depth, Made& made);
    static void Include(const std::string& path, SceneObject& object, int depth, Made& made);
    void ReadFields(Component& component, const JsonValue& json, SceneObject& top) const;
    JsonValue Describe(SceneObject& object, SceneObject& top);

    JsonDocument mTree;
    std::vector<std::shared_ptr<Asset>> mAssets; ///< those of a copy
    std::vector<std::string> mDisabledTypes;
};

} // namespace brigade
