/*
 * Builds materials in code or from JSON, and manages their shader and keywords. Read begins with a
 * copy of the base, or with a fresh material, and lays the shader, queue, keywords and properties
 * of the description over it.
 */
#include "platform/render/Material.h"

#include "platform/io/JsonMistakes.h"
#include "platform/scene/Fields.h"

#include <vector>

namespace brigade
{

Material::Material(std::shared_ptr<Shader> shader)
{
    // A null shader leaves the "Lit" one of the member's initializer in place, so GetShader has
    // something to return.
    SetShader(std::move(shader));
    SetColor("_Color", {});
    SetColor("_TintColor", {});
    SetColor("_EmissionColor", {0, 0, 0, 1});
    SetColor("_OutlineColor", {});
    // Setting a property to 0 still makes an entry for it. HasProperty then holds for these names,
    // which Read relies on when it goes through a description.
    for (const char* const name : {"_Gloss", "_Glow", "_Cover", "_Cutoff"})
        SetFloat(name, 0);
    SetMainTexture(nullptr);
}

std::shared_ptr<Material> Material::Parse(std::string_view text)
{
    const JsonDocument json = JsonMistakes::Parse(text);
    return Read(json);
}

std::shared_ptr<Material> Material::Read(const JsonValue& json)
{
    Fields fields(json);
    std::shared_ptr<Material> base;
    fields("base", base);
    // The base is copied because other materials may share it.
    auto material = base ? std::make_shared<Material>(*base) : std::make_shared<Material>();

    // A shader that Find knows by this name takes precedence over an asset to be loaded.
    if (const std::string name = Json::Get(json, "shader", std::string()); !name.empty())
        material->SetShader(Shader::Find(name) ? Shader::Find(name) : AssetSource::Load<Shader>(name));
    fields("renderQueue", material->renderQueue);
    std::vector<std::string> keywords;
    fields("keywords", keywords);
    // These join the keywords of the base; a description has no way to take one away.
    material->mKeywords.insert(keywords.begin(), keywords.end());

    for (const auto& [key, value] : json.GetObject())
    {
        const std::string name = key.Get<std::string>();
        if (!name.starts_with('_'))
            continue;
        // A surface reads what every material has, and the width; an image effect has uniforms of its own.
        if (material->HasProperty(name) || name == "_OutlineWidth" || !material->GetShader().Passes().empty())
            JsonMistakes::Note(json, &value);
        // The kind of value decides first, then the name: 0.5 for "_Gloss" is stored as the colour
        // {0.5, 0, 0, 0}, and a name that ends in "Tex" takes a path.
        if (value.IsNumber())
            material->SetFloat(name, value.GetFloat());
        else if (name.ends_with("Tex"))
            material->SetTexture(name, AssetSource::Load<Texture>(value.Get<std::string>()));
        else
            material->SetColor(name, Fields::ValueOf<Color>(value));
    }

    // The present scale goes in first, so that the base's tiling is what the field starts from.
    Vector2 tiling = material->GetTextureScale("_MainTex");
    fields("tiling", tiling);
    material->SetTextureScale("_MainTex", tiling);
    return material;
}

const std::shared_ptr<Material>& Material::Default()
{
    static const auto material = std::make_shared<Material>();
    return material;
}

const Material& Material::StandIn()
{
    static const Material grey = []
    {
        Material material;
        material.SetColor("_Color", {0.7f, 0.7f, 0.7f, 1});
        return material;
    }();
    return grey;
}

void Material::SetShader(std::shared_ptr<Shader> shader)
{
    if (shader)
        mShader = std::move(shader);
}

void Material::EnableKeyword(std::string_view keyword)
{
    if (!IsKeywordEnabled(keyword))
        mKeywords.emplace(keyword);
}

void Material::DisableKeyword(std::string_view keyword)
{
    if (const auto found = mKeywords.find(keyword); found != mKeywords.end())
        mKeywords.erase(found);
}

} // namespace brigade
