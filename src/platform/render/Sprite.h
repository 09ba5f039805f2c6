#pragma once

#include "platform/assets/Asset.h"

namespace brigade
{

/// A picture for the user interface: a PNG file.
class Sprite : public TextAsset
{
public:
    using TextAsset::TextAsset;
};

} // namespace brigade
