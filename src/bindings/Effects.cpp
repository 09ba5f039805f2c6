/*
 * Makes the screen effects and the render texture manager available to scripts. Three of the four
 * classes are registered with Component as their base, which therefore has to be known to the
 * machine before BindEffects runs.
 */
#include "bindings/Bindings.h"
#include "frontend/effects/CaptureScreenshot.h"
#include "frontend/effects/RTManager.h"
#include "frontend/effects/UPostProccessing.h"
#include "frontend/effects/UVAnim.h"
#include "platform/script/ScriptType.h"

namespace brigade
{

void BindEffects(ScriptMachine& scripts)
{
    using Post = UPostProccessing;
    // The settings are bound as fields, so scripts set them directly on the component; Start and
    // Update can be called from scripts too.
    ScriptType<Post, Component>(scripts, "UPostProccessing")
        .Fields<&Post::material, &Post::Blur, &Post::BlurAmount, &Post::BlurMask, &Post::NumberOfPasses, &Post::Bloom,
                &Post::BloomColor, &Post::BloomAmount, &Post::BloomThreshold, &Post::LUT, &Post::LutDimension,
                &Post::LutAmount, &Post::SourceLut, &Post::ImageFiltering, &Post::Contrast, &Post::Brightness,
                &Post::Saturation, &Post::Exposure, &Post::Gamma, &Post::ChromaticAberration, &Post::Offset,
                &Post::Vignette, &Post::VignetteValue>()
        .Methods<&Post::Start, &Post::Update>();

    ScriptType<UVAnim, Component>(scripts, "UVAnim").Fields<&UVAnim::OffsetX, &UVAnim::UVOffset>();

    // This class has no base here and no constructor is bound; scripts get the shared object
    // through Instance.
    ScriptType<RTManager>(scripts, "RTManager")
        .Property<&RTManager::Instance>("Instance")
        .Methods<&RTManager::CreatRt, &RTManager::ResetRt, &RTManager::SetEffRt, &RTManager::ReleaseRt,
                 &RTManager::Clear>();

    // Although it is a Component, scripts can also reach it through Instance without holding its
    // object.
    ScriptType<CaptureScreenshot, Component>(scripts, "CaptureScreenshot")
        .Property<&CaptureScreenshot::Instance>("Instance")
        .Methods<&CaptureScreenshot::Init, &CaptureScreenshot::Clear>();
}

} // namespace brigade
