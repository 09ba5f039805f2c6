#pragma once

#include "events/EventBus.h"
#include "view/base/MonoBase.h"

namespace brigade
{

/// A view that raises events on the presentation bus. They are never traced.
class MonoEventable : public MonoBase
{
public:
    /// A transform travels as a `Transform*`: pass `transform.Get()`.
    template <class... Arguments>
    static void DispatchEvent(int key, const Arguments&... arguments)
    {
        EventManager.DispatchEvent(key, arguments...);
    }
};

} // namespace brigade
