#pragma once

#include "platform/io/Json.h"
#include "platform/render/MaterialPropertyBlock.h"
#include "platform/render/Shader.h"

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>

namespace brigade
{

/// A shader with values for its properties: a ".mat" file such as
/// `{"base": "Counter.mat", "shader": "Outline", "_Color": "wood", "_Gloss": 0.5, "_MainTex": "Dash.png"}`.
/// docs/assets.md lists the properties that the surfaces read.
class Material : public Asset, public MaterialPropertyBlock
{
public:
    int renderQueue = 3000; ///< among blended renderers of one sorting order, the lower is drawn first

    /// One with the default values; without a shader it is lit.
    explicit Material(std::shared_ptr<Shader> shader = nullptr);

    /// Reads a description. Throws when it cannot be read.
    static std::shared_ptr<Material> Parse(std::string_view text);
    static std::shared_ptr<Material> Read(const JsonValue& json);

    /// Lit and white: what a renderer has unless it is given another.
    static const std::shared_ptr<Material>& Default();

    /// The plain grey one that is drawn in place of a missing material.
    static const Material& StandIn();

    const Shader& GetShader() const { return *mShader; }

    /// Null changes nothing.
    void SetShader(std::shared_ptr<Shader> shader);

    std::shared_ptr<Texture> MainTexture() const { return GetTexture("_MainTex"); }
    void SetMainTexture(std::shared_ptr<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }

    /// Keywords are defined as macros for the passes of an image effect.
    void EnableKeyword(std::string_view keyword);
    void DisableKeyword(std::string_view keyword);
    bool IsKeywordEnabled(std::string_view keyword) const { return mKeywords.contains(keyword); }
    const std::set<std::string, std::less<>>& Keywords() const { return mKeywords; }

private:
    std::shared_ptr<Shader> mShader = Shader::Find("Lit");
    std::set<std::string, std::less<>> mKeywords;
};

} // namespace brigade
