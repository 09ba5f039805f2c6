#pragma once

#include "core/Port.h"

namespace brigade
{

/// One that is plugged in draws the frames in place of the screen, through Graphics.
class RenderPipeline : public Port<RenderPipeline>
{
public:
    virtual void Render() {}
};

} // namespace brigade
