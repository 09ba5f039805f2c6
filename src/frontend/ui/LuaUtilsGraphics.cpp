/*
 * Changes what images, buttons and renderers show, for callers that hold pointers and resource
 * ids; a null target is ignored. Sprites are set through SetSprite, which first stops the download
 * remembered for that image, so a slow download can't replace a newer picture. SetImageFromUrl
 * starts a coroutine that hands its bytes to SetImageBytes and so ends in SetSprite as well.
 * Renderer changes go either to a material of the renderer's own or to the shared one, and that
 * choice decides whether other renderers change too.
 */
#include "config/DataManager.h"
#include "framework/io/HttpHelper.h"
#include "framework/resources/PackagedResources.h"
#include "framework/resources/ResManager.h"
#include "frontend/ui/LuaUtils.h"
#include "platform/render/Material.h"
#include "platform/render/MeshRenderer.h"
#include "platform/render/ParticleSystem.h"
#include "platform/render/Sprite.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/Image.h"
#include "platform/ui/controls/Button.h"

#include <charconv>
#include <map>
#include <stdexcept>

#include "chef.pb.h"
#include "common.pb.h"

namespace brigade
{

namespace
{

constexpr int GrayMaterialId = 50000001;

// The url is taken by value because the coroutine can outlive the caller's string. The image can
// be destroyed during the wait, so it is checked afterwards; a failed request leaves the old
// picture.
Routine<> ShowDownloadedImage(Image& image, std::string url)
{
    if (const auto bytes = co_await HttpHelper::GetBytes(std::move(url)); bytes && image.IsAlive())
        LuaUtils::SetImageBytes(&image, *bytes);
}

/// The latest download for an image.
struct ImageDownload
{
    // Tests false once the image is gone, which is how SetImageFromUrl finds the entries to drop.
    Handle<Image> image;
    // Stays 0 until the first download starts, and StopRoutine is called with it even then.
    int routine = 0;
};

/// By the image's instance id.
std::map<int, ImageDownload> sDownloads;

// With isClone the renderer gets a material of its own and a change stays with it; otherwise a
// change shows on every renderer that shares the material.
std::shared_ptr<Material> MaterialOf(Renderer* renderer, bool isClone)
{
    return !renderer ? nullptr : isClone ? renderer->OwnMaterial() : renderer->SharedMaterial();
}

Renderer* RendererOf(const Component* component)
{
    return component ? component->GetComponent<Renderer>() : nullptr;
}

/// Whether the renderer's material has that name; the texture is then applied, if it loads.
bool RetextureByName(Renderer& renderer, const std::string& materialName, int textureId)
{
    // Bundles keep the names of their assets in lower case.
    std::string wanted = materialName;
    // The letter is an unsigned char because tolower is undefined for the negative values that a
    // plain char can have.
    std::ranges::transform(wanted, wanted.begin(), [](unsigned char letter) { return std::tolower(letter); });
    const auto material = renderer.SharedMaterial();
    // An empty name has to be refused, since find would report it in every path.
    if (wanted.empty() || !material)
        return false;
    // Only the part after the last slash counts, and a partial match is enough: "body" matches
    // "heroes/cook_body". Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole
    // name is searched.
    const std::string_view path = material->Name();
    if (path.substr(path.rfind('/') + 1).find(wanted) == path.npos)
        return false;
    if (auto texture = ResManager::Load<Texture>(textureId))
        renderer.OwnMaterial()->SetMainTexture(std::move(texture));
    // True even if the texture did not load, so SetDisplay then tries nothing else on this
    // renderer.
    return true;
}

} // namespace

void LuaUtils::SetSprite(Image& img, std::shared_ptr<Sprite> sprite)
{
    // Uses find and not the index operator, so an image that never downloaded anything gets no
    // entry.
    if (const auto download = sDownloads.find(img.InstanceId()); download != sDownloads.end())
        img.StopRoutine(download->second.routine);
    img.sprite = std::move(sprite);
}

void LuaUtils::SetSpriteAtlasInfo(Image* img, int id)
{
    if (img)
        SetSprite(*img, ResManager::LoadAtlasSprite(id));
}

void LuaUtils::SetSpriteResource(Image* img, const std::string& path)
{
    if (img)
        SetSprite(*img, PackagedResources::Load<Sprite>(path + ".png"));
}

// Gives nullopt while ResManager is not initialised, for an unknown id and for a row without a
// path.
std::optional<std::vector<std::shared_ptr<Sprite>>> LuaUtils::GetSprites(int id)
{
    const auto* const row =
        ResManager::Instance()->IsInit ? DataManager::Instance()->Get<RES::PB_ResSprite>(id) : nullptr;
    if (!row || row->path().empty())
        return std::nullopt;
    return ResManager::LoadAllSprite(row->path());
}

void LuaUtils::SetImageBytes(Image* img, std::string_view bytes)
{
    if (!img)
        return;
    // Bytes that can't be decoded leave both the picture and a running download alone, because
    // SetSprite is reached only after LoadImage succeeds.
    if (auto sprite = std::make_shared<Sprite>(1, 1); sprite->LoadImage(bytes))
        SetSprite(*img, std::move(sprite));
}

void LuaUtils::SetImageFromUrl(Image* img, std::string url)
{
    if (!img || !img->IsAlive())
        return;
    // Entries of destroyed images would pile up, so each new download clears them out first.
    std::erase_if(sDownloads, [](const auto& entry) { return !entry.second.image; });
    ImageDownload& download = sDownloads[img->InstanceId()];
    // An earlier one must not replace the new picture when it is the slower of the two.
    img->StopRoutine(download.routine);
    download = {*img, img->StartRoutine(ShowDownloadedImage(*img, std::move(url)))};
}

// Turning gray off clears the material; one that was set before graying does not come back.
void LuaUtils::SetImageGray(Component* image, bool isGray)
{
    if (Image* const graphic = image ? image->GetComponent<Image>() : nullptr)
        graphic->material = isGray ? LoadMaterial(GrayMaterialId) : nullptr;
}

void LuaUtils::SetButtonInteractable(Button* btn, bool isEnable)
{
    if (btn)
        btn->interactable = isEnable;
}

void LuaUtils::SetColor(Graphic* g, std::string_view color)
{
    if (g)
        g->color = HexToColor(color);
}

// Two hex digits per channel, with alpha 1 if there are only six: "FF8000" gives 1, 128 / 255 or
// about 0.5, 0 and 1. A leading # is not skipped and throws.
Color LuaUtils::HexToColor(std::string_view hex)
{
    const auto channel = [hex](size_t start)
    {
        uint8_t value = 0;
        // Both digits must be consumed: "4G" stops after the 4 and throws. Seven characters throw
        // too, since alpha needs two.
        if (hex.size() < start + 2 || std::from_chars(&hex[start], &hex[start] + 2, value, 16).ptr != &hex[start] + 2)
            throw std::invalid_argument("not a colour: " + std::string(hex));
        return value / 255.0f;
    };
    return {channel(0), channel(2), channel(4), hex.size() > 6 ? channel(6) : 1};
}

void LuaUtils::ChangeShader(Component* comp, int shaderId)
{
    if (const auto material = MaterialOf(RendererOf(comp), true))
        material->SetShader(ResManager::Load<Shader>(shaderId));
}

void LuaUtils::ChangeMaterial(Component* comp, int materialId)
{
    if (Renderer* const renderer = RendererOf(comp))
        renderer->SetSharedMaterial(LoadMaterial(materialId));
}

std::shared_ptr<Material> LuaUtils::LoadMaterial(int materialId)
{
    return ResManager::Load<Material>(materialId);
}

// The material only decides whether to sweep; ResManager is asked to unload unused assets in
// general.
void LuaUtils::UnloadMaterial(const std::shared_ptr<Material>& m)
{
    if (m)
        ResManager::UnloadUnusedAssets();
}

void LuaUtils::SetMeshRenderQueue(Renderer* r, int queue, bool isClone)
{
    if (const auto material = MaterialOf(r, isClone))
        material->renderQueue = queue;
}

void LuaUtils::SetRenderMatColor(Renderer* r, float red, float green, float blue, float alpha, std::string_view name,
                                 bool isClone)
{
    if (const auto material = MaterialOf(r, isClone))
        material->SetColor(name, {red, green, blue, alpha});
}

// Orders are shifted, not set, so each call needs one matching reset while the canvas order is
// unchanged. With a canvas order of 10, a 3 becomes 13 and the reset makes it 3 again.
void LuaUtils::SetParticleOrder(SceneObject* go, SceneObject* root, bool reset)
{
    const Canvas* const canvas = go && root ? root->GetComponent<Canvas>() : nullptr;
    if (!canvas)
        return;
    const int change = reset ? -canvas->sortingOrder : canvas->sortingOrder;
    for (ParticleSystem* const particles : go->GetComponentsInChildren<ParticleSystem>(true))
        particles->sortingOrder += change;
    for (MeshRenderer* const mesh : go->GetComponentsInChildren<MeshRenderer>(true))
        mesh->sortingOrder += change;
}

void LuaUtils::SetDisplay(Transform* trans, int displayId)
{
    const auto* const skin = trans ? DataManager::Instance()->Get<RES::PB_HeroSkinProp>(displayId) : nullptr;
    if (!skin)
        return;
    for (Renderer* const renderer : trans->Object().GetComponentsInChildren<Renderer>(true))
    {
        // The first name that matches wins. The extra material is considered only when neither
        // does, and then needs an object with exactly the configured name.
        if (RetextureByName(*renderer, skin->material_1(), skin->texture_1()) ||
            RetextureByName(*renderer, skin->material_2(), skin->texture_2()))
            continue;
        if (!skin->extramaterialap().empty() && skin->extramaterialap() == renderer->Object().Name())
            renderer->SetSharedMaterial(LoadMaterial(skin->extramaterial()));
    }
}

} // namespace brigade
