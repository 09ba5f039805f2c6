/*
 * Keeps a pool of render textures and lends them by shared pointer: a use count of 1 means that
 * the pool alone holds one, so it can be lent again.
 */
#include "platform/render/RenderTexture.h"

#include <vector>

namespace brigade
{

namespace
{

struct TemporaryTexture
{
    std::shared_ptr<RenderTexture> texture;
    bool wasUsed = true;
};

std::vector<TemporaryTexture> sTemporaries;

} // namespace

std::shared_ptr<RenderTexture> RenderTexture::GetTemporary(int width, int height)
{
    for (auto& [texture, wasUsed] : sTemporaries)
    {
        if (texture.use_count() == 1 && texture->Width() == width && texture->Height() == height)
        {
            wasUsed = true;
            return texture;
        }
    }
    return sTemporaries.emplace_back(TemporaryTexture{std::make_shared<RenderTexture>(width, height)}).texture;
}

void RenderTexture::FreeUnusedTemporaries()
{
    // Lending sets the flag and this call clears it, so a texture goes at the second call after it
    // was last lent, unless still held.
    std::erase_if(sTemporaries, [](const auto& entry) { return !entry.wasUsed && entry.texture.use_count() == 1; });
    for (TemporaryTexture& entry : sTemporaries)
        entry.wasUsed = false;
}

std::shared_ptr<RenderTexture> RenderTexture::Read(const JsonValue& json)
{
    return std::make_shared<RenderTexture>(Json::Get(json, "width", 256), Json::Get(json, "height", 256));
}

} // namespace brigade
