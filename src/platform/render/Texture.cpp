/*
 * Holds pixels in one array, row after row from the bottom and slice after slice, and converts
 * them from and to image files. Files start with the top row, so both LoadImage and EncodeToPng
 * turn the order of rows around. A texture made without pixels has an empty array, which is why
 * the methods that touch pixels check for that first.
 */
#include "platform/render/Texture.h"

#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

#include <algorithm>
#include <cstring>
#include <limits>

namespace brigade
{

Texture::Texture(int width, int height, WithoutPixels)
    : mWidth(std::clamp(width, 1, MaxSize)), mHeight(std::clamp(height, 1, MaxSize))
{
}

Texture::Texture(int width, int height, int depth) : Texture(width, height, WithoutPixels{})
{
    constexpr int MaxDepth = 256;
    mDepth = std::clamp(depth, 1, MaxDepth);
    mPixels.assign(static_cast<std::size_t>(mWidth) * mHeight * mDepth, {0, 0, 0, 0});
}

const std::shared_ptr<Texture>& Texture::White()
{
    static const auto white = []
    {
        auto texture = std::make_shared<Texture>(1, 1);
        texture->SetPixel(0, 0, Color{});
        return texture;
    }();
    return white;
}

Color Texture::GetPixel(int x, int y, int z) const
{
    if (mPixels.empty())
        return {0, 0, 0, 0};
    // In a texture 4 wide and 3 high, pixel (1, 2) of slice 1 is in row 1 * 3 + 2 = 5, at index 5
    // * 4 + 1 = 21.
    const std::size_t row = std::clamp(z, 0, mDepth - 1) * mHeight + std::clamp(y, 0, mHeight - 1);
    return mPixels[row * mWidth + std::clamp(x, 0, mWidth - 1)].ToColor();
}

void Texture::SetPixel(int x, int y, int z, Color color)
{
    if (!mPixels.empty() && x >= 0 && x < mWidth && y >= 0 && y < mHeight && z >= 0 && z < mDepth)
        mPixels[static_cast<std::size_t>(z * mHeight + y) * mWidth + x] = Color32::Of(color);
}

bool Texture::LoadImage(std::string_view bytes)
{
    // Pictures also come from servers: the decoder's rarer formats stay out of their reach.
    if (!(bytes.starts_with("\x89PNG") || bytes.starts_with("\xFF\xD8")) ||
        bytes.size() > static_cast<std::size_t>(std::numeric_limits<int>::max()))
        return false;

    const auto* const data = reinterpret_cast<const stbi_uc*>(bytes.data());
    const int size = static_cast<int>(bytes.size());
    int width = 0, height = 0, channels = 0;
    // The header alone gives the size, so too large a picture is refused before its pixels are
    // decoded.
    if (!stbi_info_from_memory(data, size, &width, &height, &channels) || width > MaxSize || height > MaxSize)
        return false;
    // Asking for as many channels as Color32 has bytes lets whole rows be copied, whatever the
    // file holds. The pointer frees the rows on each way out.
    const std::unique_ptr<stbi_uc, void (*)(void*)> rows(
        stbi_load_from_memory(data, size, &width, &height, &channels, sizeof(Color32)), &stbi_image_free);
    if (!rows)
        return false;

    // Members change only from here on, so a failed load leaves the texture as it was.
    mWidth = width;
    mHeight = height;
    mDepth = 1;
    mPixels.resize(static_cast<std::size_t>(width) * height);
    const std::size_t rowSize = width * sizeof(Color32);
    // With a height of 3, row 0 is filled from the decoded row 2, and row 2 from row 0.
    for (int y = 0; y < height; ++y)
        std::memcpy(&mPixels[y * width].r, rows.get() + (height - 1 - y) * rowSize, rowSize);
    Apply();
    return true;
}

std::string Texture::EncodeToPng() const
{
    std::string file;
    if (mPixels.empty())
        return file;
    // Of a volume, only the first slice is written.
    std::vector<Color32> fromTop;
    for (int y = mHeight - 1; y >= 0; --y)
        fromTop.insert(fromTop.end(), mPixels.begin() + y * mWidth, mPixels.begin() + (y + 1) * mWidth);
    stbi_write_png_to_func([](void* to, void* data, int size)
                           { static_cast<std::string*>(to)->append(static_cast<const char*>(data), size); },
                           &file, mWidth, mHeight, sizeof(Color32), fromTop.data(), 0);
    return file;
}

} // namespace brigade
