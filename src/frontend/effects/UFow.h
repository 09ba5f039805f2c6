/*
 * Renders a camera by hand once a frame, with a replacement shader looked up by name, into
 * m_DepthTexture. RTRoot sets that texture when it shows a model in an image, and clears it on
 * release.
 */
#pragma once

#include "platform/render/Camera.h"
#include "platform/render/RenderTexture.h"
#include "platform/render/Shader.h"
#include "platform/scene/Fields.h"

#include <memory>
#include <string>

namespace brigade
{

/// Has a camera draw the scene's depth into a texture, every frame.
class UFow final : public Component
{
public:
    Handle<Camera> m_Camera;
    std::shared_ptr<RenderTexture> m_DepthTexture;

protected:
    void Describe(Fields& fields) override
    {
        fields("m_Camera", m_Camera);
        fields("m_DepthTexture", m_DepthTexture);
        fields("m_DepthShader", m_DepthShader);
    }

    void OnEnable() override
    {
        // Keeps the camera from drawing by itself as well; LateUpdate does the drawing.
        if (m_Camera)
            m_Camera->SetEnabled(false);
    }

    void LateUpdate() override
    {
        const auto shader = m_Camera && !m_DepthShader.empty() ? Shader::Find(m_DepthShader) : nullptr;
        if (!shader)
            return;
        m_Camera->targetTexture = m_DepthTexture;
        m_Camera->RenderWithShader(*shader);
        // The target is lent for this one rendering only.
        m_Camera->targetTexture = nullptr;
    }

private:
    std::string m_DepthShader; ///< its name
};

} // namespace brigade
