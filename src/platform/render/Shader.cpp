/*
 * Turns text into either a built-in surface or a list of GLSL passes; an empty list marks a
 * surface.
 */
#include "platform/render/Shader.h"

#include <array>
#include <sstream>
#include <stdexcept>

namespace brigade
{

namespace
{

constexpr std::array<std::string_view, 6> SurfaceNames{"Lit", "Outline", "Unlit", "Additive", "Flat", "Depth"};

} // namespace

std::shared_ptr<Shader> Shader::Find(std::string_view name)
{
    // Each shader is made once, at its first request. The index is cast to Surface, so the names
    // must stand in the order of that enum.
    static std::array<std::shared_ptr<Shader>, SurfaceNames.size()> shaders;
    for (std::size_t i = 0; i < shaders.size(); ++i)
    {
        if (SurfaceNames[i] != name)
            continue;
        if (!shaders[i])
        {
            shaders[i] = std::make_shared<Shader>();
            shaders[i]->mSurface = static_cast<Surface>(i);
        }
        return shaders[i];
    }
    return nullptr;
}

std::shared_ptr<Shader> Shader::Parse(std::string_view text)
{
    // A copy, so that the file's shader is an asset apart from the one that Find shares.
    if (const auto surface = Find(text.substr(0, text.find_last_not_of(" \r\n") + 1)))
        return std::make_shared<Shader>(*surface);

    auto shader = std::make_shared<Shader>();
    std::string common;
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);)
    {
        // The marker's line itself is dropped, and each pass starts with a copy of the common
        // code.
        if (line.starts_with("#pass"))
            shader->mPasses.push_back({common, line.starts_with("#pass blend")});
        else
            (shader->mPasses.empty() ? common : shader->mPasses.back().code) += line + '\n';
    }
    if (shader->mPasses.empty())
        throw std::runtime_error("a shader has no pass");
    return shader;
}

MaterialPropertyBlock& Shader::Globals()
{
    static MaterialPropertyBlock globals;
    return globals;
}

std::string_view Shader::ShaderName() const
{
    return mPasses.empty() ? SurfaceNames[static_cast<std::size_t>(mSurface)] : std::string_view(Name());
}

} // namespace brigade
