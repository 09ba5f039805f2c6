#pragma once

namespace brigade
{

/// What a component derives from to have one of its numbers keyed by clips, as "value".
class AnimatedValue
{
public:
    virtual ~AnimatedValue() = default;

    virtual float& KeyedValue() = 0;
};

} // namespace brigade
