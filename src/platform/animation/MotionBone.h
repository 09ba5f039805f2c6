#pragma once

#include "platform/scene/Component.h"

namespace brigade
{

/// Lets a part of a character, such as hair or a tail, swing after its movements.
class MotionBone : public Component
{
};

/// What such parts do not swing through.
class MotionBoneCollider : public Component
{
};

} // namespace brigade
