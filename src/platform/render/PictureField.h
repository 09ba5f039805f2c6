#pragma once

#include "platform/scene/Fields.h"

#include <memory>
#include <string_view>

namespace brigade
{

class Sprite;

/// A plain grey sprite when the field holds a path; else null.
std::shared_ptr<Sprite> StandInForPath(Fields& fields, std::string_view name);

/// Describes the texture or sprite of a component that shows nothing without one: a file that does not load gives a
/// stand-in.
template <class Picture>
void DescribePicture(Fields& fields, std::string_view name, std::shared_ptr<Picture>& picture)
{
    fields(name, picture);
    if (!picture && fields.Has(name))
        picture = StandInForPath(fields, name);
}

} // namespace brigade
