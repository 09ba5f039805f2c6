#pragma once

#include "platform/io/Json.h"
#include "platform/render/Texture.h"

#include <memory>

namespace brigade
{

/// A texture that cameras and blits draw into. Its pixels are on the graphics card: Graphics::ReadPixels fetches them.
class RenderTexture : public Texture
{
public:
    RenderTexture(int width, int height) : Texture(width, height, WithoutPixels{}) {}

    /// One that nobody holds, with whatever was drawn into it last, or else a new one. Letting go of it releases it.
    static std::shared_ptr<RenderTexture> GetTemporary(int width, int height);

    /// Frees the temporary ones that were not held since the call before. The screen calls it after each frame.
    static void FreeUnusedTemporaries();

    /// Reads `{"width": 256, "height": 256}`.
    static std::shared_ptr<RenderTexture> Read(const JsonValue& json);
};

} // namespace brigade
