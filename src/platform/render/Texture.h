#pragma once

#include "platform/assets/Asset.h"
#include "platform/render/Color32.h"
#include "platform/render/GpuResource.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// A picture, or a volume of several. Row 0 is at the bottom; colours are not premultiplied by their opacity.
class Texture : public Asset, public GpuResource
{
public:
    static constexpr int MaxSize = 8192;

    bool repeats = true; ///< whether meshes tile it beyond its edges; everything else clamps it
    bool hasMipmaps = false;

    /// A transparent one. Sizes are clamped to what can be drawn.
    Texture(int width, int height, int depth = 1);

    /// One white pixel.
    static const std::shared_ptr<Texture>& White();

    int Width() const { return mWidth; }
    int Height() const { return mHeight; }
    int Depth() const { return mDepth; }

    /// The nearest pixel that it has.
    Color GetPixel(int x, int y, int z = 0) const;

    /// Does nothing outside of the picture. Changes show after Apply.
    void SetPixel(int x, int y, Color color) { SetPixel(x, y, 0, color); }
    void SetPixel(int x, int y, int z, Color color);

    /// All pixels, row by row and slice by slice; none for a render texture.
    std::span<Color32> Pixels() { return mPixels; }
    std::span<const Color32> Pixels() const { return mPixels; }

    void Apply() { MarkChanged(); }

    /// Takes size and pixels from a PNG or JPEG file. False, and no change, when the bytes are neither.
    bool LoadImage(std::string_view bytes);

    /// The picture as a PNG file.
    std::string EncodeToPng() const;

protected:
    /// For a texture whose pixels are on the graphics card only.
    struct WithoutPixels
    {
    };
    Texture(int width, int height, WithoutPixels);

private:
    int mWidth;
    int mHeight;
    int mDepth = 1;
    std::vector<Color32> mPixels;
};

} // namespace brigade
