#pragma once

#include "platform/render/CameraEffect.h"
#include "platform/render/Material.h"
#include "platform/render/RenderTexture.h"
#include "platform/scene/Color.h"

#include <memory>

namespace brigade
{

/// Blur or bloom, colour grading, filtering, chromatic aberration and a vignette for the camera on its object. The
/// material's passes: 0 and 1 blur, 2 blurs what is bright, 3 and 4 compose with a flat or a volume lookup table.
class UPostProccessing : public CameraEffect
{
public:
    std::shared_ptr<Material> material;

    bool Blur = false;
    float BlurAmount = 1;
    std::shared_ptr<Texture> BlurMask;
    int NumberOfPasses = 3; ///< from 1 to 5

    bool Bloom = false;
    Color BloomColor;
    float BloomAmount = 1, BloomThreshold = 0;

    bool LUT = false;
    int LutDimension = 2; ///< 2 or 3
    float LutAmount = 0;
    std::shared_ptr<Texture> SourceLut; ///< 16 slices of 16 x 16 pixels, side by side

    bool ImageFiltering = false;
    float Contrast = 0, Brightness = 0, Saturation = 0, Exposure = 0, Gamma = 0;

    bool ChromaticAberration = false;
    float Offset = 0;

    bool Vignette = false;
    float VignetteValue = 1;

    void Start() override;

    /// Converts the lookup table when it, or its dimension, has changed.
    void Update() override;

    bool OnRenderImage(RenderTexture& source, RenderTexture& destination) override;

protected:
    void Describe(Fields& fields) override;

private:
    /// Null for a number of passes that there is no plan for.
    std::shared_ptr<Texture> Blurred(const RenderTexture& source) const;
    void SetKeyword(std::string_view keyword, bool isOn) const;

    std::shared_ptr<Texture> mConverted;
    std::shared_ptr<Texture> mConvertedFrom;
    int mConvertedDimension = 0;
};

} // namespace brigade
