#pragma once

#include "events/EventBus.h"
#include "view/base/MonoBase.h"

namespace brigade
{

/// A view that raises events on the view bus. They are never traced.
class MonoEventable : public MonoBase
{
public:
    /// A transform travels as a `Transform*`: pass `transform.Get()`.
    template <class... Arguments>
    static void DispatchEvent(DispatchKey<std::type_identity_t<Arguments>...> event, const Arguments&... arguments)
    {
        EventManager.DispatchEvent(event, arguments...);
    }
};

} // namespace brigade
