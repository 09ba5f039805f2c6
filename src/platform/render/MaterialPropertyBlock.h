#pragma once

#include "platform/render/Texture.h"
#include "platform/scene/VectorMath.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// Names a property of a shader, by its name or by its id, which is quicker.
struct PropertyId
{
    int id;

    PropertyId(int number) : id(number) {}
    PropertyId(std::string_view name);
    PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
    PropertyId(const std::string& name) : PropertyId(std::string_view(name)) {}
};

/// Values for the properties of a shader. One that is not set reads as 0, or as no texture.
class MaterialPropertyBlock
{
public:
    struct Entry
    {
        int id;
        Color value{0, 0, 0, 0}; ///< a number is its first channel
        std::shared_ptr<Texture> texture{};
        Vector2 textureScale{1, 1};
        Vector2 textureOffset{};
    };

    bool HasProperty(PropertyId property) const { return Find(property) != nullptr; }

    float GetFloat(PropertyId property) const { return GetColor(property).r; }
    void SetFloat(PropertyId property, float value) { SetColor(property, {value, 0, 0, 0}); }

    Color GetColor(PropertyId property) const { return Get(property).value; }
    void SetColor(PropertyId property, Color value) { Make(property).value = value; }
    void SetVector(PropertyId property, float x, float y, float z, float w) { SetColor(property, {x, y, z, w}); }

    std::shared_ptr<Texture> GetTexture(PropertyId property) const { return Get(property).texture; }
    void SetTexture(PropertyId property, std::shared_ptr<Texture> value) { Make(property).texture = std::move(value); }

    void SetTextureOffset(PropertyId property, Vector2 offset) { Make(property).textureOffset = offset; }
    Vector2 GetTextureScale(PropertyId property) const { return Get(property).textureScale; }
    void SetTextureScale(PropertyId property, Vector2 scale) { Make(property).textureScale = scale; }

    const std::vector<Entry>& Entries() const { return mEntries; }

    const Entry& Get(PropertyId property) const;

    /// Null when it is not set.
    const Entry* Find(PropertyId property) const;

    void Remove(PropertyId property)
    {
        std::erase_if(mEntries, [&](const Entry& entry) { return entry.id == property.id; });
    }
    void Clear() { mEntries.clear(); }

private:
    Entry& Make(PropertyId property);

    std::vector<Entry> mEntries;
};

} // namespace brigade
