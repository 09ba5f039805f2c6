#pragma once

namespace brigade
{

/// How a value gets from its start to its end. Scripts pass these numbers.
enum class Ease
{
    Unset, ///< as OutQuad
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InElastic,
    OutElastic,
    InOutElastic,
    InBack,
    OutBack,
    InOutBack,
    InBounce,
    OutBounce,
    InOutBounce
};

/// The progress, 0 to 1, that an easing makes of the part of the time that has gone by. Some overshoot on the way.
float Eased(Ease ease, float time);

} // namespace brigade
