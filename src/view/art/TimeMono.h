#pragma once

#include "core/Clock.h"
#include "platform/render/Renderer.h"

namespace brigade
{

/// Gives the object's renderer the seconds since it was enabled as "_time". Its material stays shared.
class TimeMono final : public Component
{
protected:
    void OnEnable() override
    {
        _render = GetComponent<Renderer>();
        _time = 0;
    }

    void Update() override
    {
        _time += Clock::DeltaTime();
        if (_render)
            _render->PropertyBlock().SetFloat(_timeID, _time);
    }

private:
    Handle<Renderer> _render;
    float _time = 0;
    PropertyId _timeID = "_time";
};

} // namespace brigade
