/*
 * Applies the camera's image effects in one material. Update converts the lookup table when
 * needed; OnRenderImage then sets keywords and values, has Blurred draw a reduced copy if blur or
 * bloom is on, and composes the result into the destination. Blurred uses the same material, so
 * the values must be set before it runs.
 */
#include "frontend/effects/UPostProccessing.h"

#include "platform/render/Graphics.h"
#include "platform/render/Shader.h"
#include "platform/scene/Fields.h"

#include <algorithm>
#include <vector>

namespace brigade
{

namespace
{

constexpr int LutSize = 16;

/// The colour for a red, green and blue step.
Color LutEntry(const Texture& lut, int red, int green, int blue)
{
    // The slices lie side by side by blue, and green counts down from the top row: red 3, green 5,
    // blue 2 is the pixel (35, 10).
    return lut.GetPixel(LutSize * blue + red, LutSize - 1 - green);
}

/// A square of 16 x 16 slices, which refines each blue step into 16.
std::shared_ptr<Texture> Convert2D(const Texture& lut)
{
    auto result = std::make_shared<Texture>(LutSize * LutSize, LutSize * LutSize);
    for (int y = 0; y < result->Height(); ++y)
        for (int x = 0; x < result->Width(); ++x)
        {
            // The row of slices gives the blue step and the column its sixteenth. At (131, 37)
            // that is blue 2, red 3, green 5 and t = 8 / 16, halfway between blue 2 and blue 3.
            const int tile = x / LutSize;
            const int blue = y / LutSize;
            const Color from = LutEntry(lut, x % LutSize, y % LutSize, blue);
            // The last blue step has no successor and blends with itself.
            const Color to = LutEntry(lut, x % LutSize, y % LutSize, std::min(blue + 1, LutSize - 1));
            const float t = static_cast<float>(tile) / LutSize;
            result->SetPixel(x, y,
                             {std::lerp(from.r, to.r, t), std::lerp(from.g, to.g, t), std::lerp(from.b, to.b, t),
                              std::lerp(from.a, to.a, t)});
        }
    return result;
}

// Copies entry by entry, without blending between blue steps.
std::shared_ptr<Texture> Convert3D(const Texture& lut)
{
    auto result = std::make_shared<Texture>(LutSize, LutSize, LutSize);
    for (int z = 0; z < LutSize; ++z)
        for (int y = 0; y < LutSize; ++y)
            for (int x = 0; x < LutSize; ++x)
                result->SetPixel(x, y, z, LutEntry(lut, x, y, z));
    return result;
}

} // namespace

void UPostProccessing::Describe(Fields& fields)
{
    fields("material", material);
    fields("Blur", Blur);
    fields("BlurAmount", BlurAmount);
    fields("BlurMask", BlurMask);
    fields("NumberOfPasses", NumberOfPasses);
    fields("Bloom", Bloom);
    fields("BloomColor", BloomColor);
    fields("BloomAmount", BloomAmount);
    fields("BloomThreshold", BloomThreshold);
    fields("LUT", LUT);
    fields("LutDimension", LutDimension);
    fields("LutAmount", LutAmount);
    fields("SourceLut", SourceLut);
    fields("ImageFiltering", ImageFiltering);
    fields("Contrast", Contrast);
    fields("Brightness", Brightness);
    fields("Saturation", Saturation);
    fields("Exposure", Exposure);
    fields("Gamma", Gamma);
    fields("ChromaticAberration", ChromaticAberration);
    fields("Offset", Offset);
    fields("Vignette", Vignette);
    fields("VignetteValue", VignetteValue);
}

void UPostProccessing::Start()
{
    // The mask is set once and for all shaders, so a BlurMask changed later is not picked up here.
    Shader::Globals().SetTexture("_MaskTex", BlurMask ? BlurMask : Texture::White());
}

void UPostProccessing::Update()
{
    // Compares the pointer and not the pixels: new content in the same texture is not converted.
    // The dimension starts at 0, so a setting of 2 or 3 always converts at first.
    if (SourceLut == mConvertedFrom && LutDimension == mConvertedDimension)
        return;
    mConvertedFrom = SourceLut;
    mConvertedDimension = LutDimension;
    mConverted = !SourceLut ? nullptr : LutDimension == 2 ? Convert2D(*SourceLut) : Convert3D(*SourceLut);
    if (!mConverted)
        return;
    // Otherwise a lookup at the table's edge could mix in colours from the opposite edge.
    mConverted->repeats = false;
    mConverted->Apply();
}

std::shared_ptr<Texture> UPostProccessing::Blurred(const RenderTexture& source) const
{
    // By the number of passes, how many times smaller than the screen each step's target is.
    static const std::vector<int> Divisors[] = {{2}, {4, 2}, {4, 8, 4}, {4, 8, 16, 8}, {4, 8, 16, 8, 4}};
    if (NumberOfPasses < 1 || NumberOfPasses > std::ssize(Divisors))
        return nullptr;

    std::shared_ptr<RenderTexture> last;
    // Each step draws from the one before. With 3 passes, a 1920 x 1080 source goes to 480 x 270,
    // 240 x 135 and 480 x 270 again.
    for (const int divisor : Divisors[NumberOfPasses - 1])
    {
        const auto target = RenderTexture::GetTemporary(source.Width() / divisor, source.Height() / divisor);
        // A plan with several steps begins with pass 2 for bloom, and otherwise uses pass 1
        // throughout. A single step uses pass 0.
        const int pass = NumberOfPasses == 1 ? 0 : !last && Bloom ? 2 : 1;
        Graphics::Instance().Blit(last ? *last : source, *target, material.get(), pass);
        // Replaced only after the blit, which still reads from the previous target.
        last = target;
    }
    return last;
}

// Needs a material; OnRenderImage checks for one first.
void UPostProccessing::SetKeyword(std::string_view keyword, bool isOn) const
{
    isOn ? material->EnableKeyword(keyword) : material->DisableKeyword(keyword);
}

bool UPostProccessing::OnRenderImage(RenderTexture& source, RenderTexture& destination)
{
    if (!material)
        return false;
    // Bloom takes precedence: with both switched on, only its keyword is set.
    SetKeyword("BLUR", Blur && !Bloom);
    SetKeyword("BLOOM", Bloom);
    // The dimension may have changed since the last Update; a table of the other kind must not be
    // used.
    SetKeyword("LUT", LUT && mConverted && mConvertedDimension == LutDimension);
    SetKeyword("FILTER", ImageFiltering);
    SetKeyword("CHROMA", ChromaticAberration);

    // A value whose keyword is off is not read.
    material->SetFloat("_BlurAmount", BlurAmount * 2.5f);
    material->SetFloat("_BloomAmount", BloomAmount + 1);
    material->SetColor("_Color", BloomColor);
    material->SetFloat("_BloomThreshold", BloomThreshold);
    material->SetFloat("_LutAmount", LutAmount);
    material->SetTexture(mConvertedDimension == 2 ? "_LutTex2D" : "_LutTex3D", mConverted);
    // The settings are centred on 0 and shifted for the shader: at 0, contrast and saturation
    // become 1 and brightness 0.5. A brightness of 0.5 becomes 0.75.
    material->SetFloat("_Contrast", Contrast + 1);
    material->SetFloat("_Brightness", Brightness * 0.5f + 0.5f);
    material->SetFloat("_Saturation", Saturation + 1);
    material->SetFloat("_Exposure", Exposure);
    material->SetFloat("_Gamma", Gamma);
    material->SetFloat("_Offset", Offset);
    // The vignette has no keyword; 0 stands for off.
    material->SetFloat("_Vignette", Vignette ? VignetteValue * 2.5f : 0);

    // The source is only borrowed, until the blit below.
    if (Blur || Bloom)
        material->SetTexture("_BlurTex",
                             BlurAmount > 0 ? Blurred(source) : std::shared_ptr<Texture>(&source, [](Texture*) {}));
    // Dimension 2 selects pass 3 and dimension 3 pass 4, even when the table itself is off.
    Graphics::Instance().Blit(source, destination, material.get(), LutDimension + 1);
    // With a BlurAmount of 0 the texture is the source itself, held by a pointer that does not own
    // it. The material must not keep that beyond this call.
    material->SetTexture("_BlurTex", nullptr);
    return true;
}

} // namespace brigade
