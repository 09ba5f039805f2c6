/*
 * Keeps a copy of each texture on the graphics card, found by the texture itself. Bind uploads it
 * when the revision differs from the one last seen, and TargetOf goes through Bind, so a target is
 * made only for a texture that has storage.
 */
#include "screen/TextureCache.h"

namespace brigade
{

void TextureCache::Bind(const Texture* texture, int unit, GLenum wrap)
{
    if (!texture)
        texture = Texture::White().get();
    Copy& copy = mCopies[*texture];
    const GLenum kind = texture->Depth() > 1 ? GL_TEXTURE_3D : GL_TEXTURE_2D;
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(kind, copy.name.Name());

    if (std::exchange(copy.revision, texture->Revision()) != texture->Revision())
    {
        // The upload replaces the storage and may change its size, so the old target must not be
        // used again.
        copy.target.reset();
        Upload(*texture, kind);
    }
    if (std::exchange(copy.wrap, wrap) != wrap)
        for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T, GL_TEXTURE_WRAP_R})
            glTexParameteri(kind, axis, static_cast<GLint>(wrap));
}

void TextureCache::Upload(const Texture& texture, GLenum kind)
{
    mPremultiplied.assign(texture.Pixels().begin(), texture.Pixels().end());
    for (Color32& pixel : mPremultiplied)
    {
        // Red 200 at opacity 128 becomes 200 * 128 / 255 = 100, rounded down.
        pixel.r = static_cast<std::uint8_t>(pixel.r * pixel.a / 255);
        pixel.g = static_cast<std::uint8_t>(pixel.g * pixel.a / 255);
        pixel.b = static_cast<std::uint8_t>(pixel.b * pixel.a / 255);
    }

    // A texture without pixels still gets storage, with undefined contents, ready to be drawn
    // into.
    const void* const pixels = mPremultiplied.empty() ? nullptr : mPremultiplied.data();
    if (kind == GL_TEXTURE_3D)
        glTexImage3D(kind, 0, GL_RGBA8, texture.Width(), texture.Height(), texture.Depth(), 0, GL_RGBA,
                     GL_UNSIGNED_BYTE, pixels);
    else
        glTexImage2D(kind, 0, GL_RGBA8, texture.Width(), texture.Height(), 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels);

    glTexParameteri(kind, GL_TEXTURE_MIN_FILTER, texture.hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    if (texture.hasMipmaps)
        glGenerateMipmap(kind);
}

RenderTarget& TextureCache::TargetOf(const Texture& texture)
{
    Bind(&texture);
    Copy& copy = mCopies[texture];
    if (!copy.target)
        copy.target.emplace(copy.name.Name(), texture.Width(), texture.Height());
    return *copy.target;
}

} // namespace brigade
