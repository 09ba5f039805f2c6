#pragma once

#include "platform/render/Graphics.h"
#include "platform/render/RenderPipeline.h"

namespace brigade
{

/// Draws nothing but one colour, which shows what a frame costs without the scene. Nothing plugs it in by itself.
class TestPipeline : public RenderPipeline
{
public:
    explicit TestPipeline(Color clearColor) : m_ClearColor(clearColor) {}

    void Render() override { Graphics::Instance().Clear(nullptr, m_ClearColor); }

private:
    Color m_ClearColor;
};

/// The settings of a TestPipeline.
struct TestPipelineAsset
{
    Color clearColor{1, 0, 0, 1};

    TestPipeline CreatePipeline() const { return TestPipeline(clearColor); }
};

} // namespace brigade
