#pragma once

#include "framework/resources/ResManager.h"
#include "frontend/settings/LocalizationManager.h"
#include "platform/scene/Fields.h"
#include "platform/ui/Image.h"

#include <algorithm>
#include <vector>

namespace brigade
{

/// The sprite of one language.
struct LocalizationImageType
{
    RES::LanguageType language{};
    int resSpriteId = 0;

    void Describe(Fields& fields)
    {
        fields("language", language);
        fields("resSpriteId", resSpriteId);
    }
};

/// Gives its object's image the sprite of the language in which it is created.
class LocalizationImage : public Component
{
public:
    std::vector<LocalizationImageType> list;

protected:
    void Describe(Fields& fields) override { fields("list", list); }

    void Awake() override
    {
        const auto found =
            std::ranges::find(list, LocalizationManager::Instance()->CurLanguageType, &LocalizationImageType::language);
        if (Image* const icon = GetComponent<Image>())
            icon->sprite = ResManager::LoadAtlasSprite(found != list.end() ? found->resSpriteId : -1);
    }
};

} // namespace brigade
