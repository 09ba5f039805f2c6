#pragma once

#include "platform/scene/Fields.h"

namespace brigade
{

/// Plays one clip on a scene object.
class Animation : public Component
{
public:
    float length = 0; ///< of the clip, in seconds

protected:
    void Describe(Fields& fields) override { fields("length", length); }
};

} // namespace brigade
