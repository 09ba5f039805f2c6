#pragma once

#include "view/base/MonoMoveable.h"

namespace brigade
{

/// The view of an object that a script has made: a pooled model that only follows it.
class MonoCustomMoveable final : public MonoMoveable
{
};

} // namespace brigade
