#pragma once

#include "platform/io/Json.h"
#include "platform/render/Mesh.h"
#include "platform/render/Sprite.h"
#include "platform/scene/Instances.h"

#include <memory>

namespace brigade
{

/// A sprite that shows shapes, which the screen draws into it once: an ".icon" file such as
/// `{"model": "Food/Tomato.model", "size": 128, "pitch": 35, "color": "teamRed"}`. The shapes fill the picture.
class ModelIcon : public Sprite, public Instances<ModelIcon>
{
public:
    std::shared_ptr<const Mesh> mesh;
    float pitch = 35; ///< degrees by which the shapes are seen from above

    explicit ModelIcon(int size) : Sprite(size, size, WithoutPixels{}), Instances(this) {}

    /// Throws when the value is no icon.
    static std::shared_ptr<ModelIcon> Read(const JsonValue& json);
};

} // namespace brigade
