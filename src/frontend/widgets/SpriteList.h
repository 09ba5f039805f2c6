#pragma once

#include "platform/render/Sprite.h"
#include "platform/scene/Fields.h"

#include <memory>
#include <vector>

namespace brigade
{

/// Sprites that a panel brings along for its script.
class SpriteList : public Component
{
public:
    std::vector<std::shared_ptr<Sprite>> spriteContent;

protected:
    void Describe(Fields& fields) override { fields("spriteContent", spriteContent); }
};

} // namespace brigade
