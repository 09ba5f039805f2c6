#pragma once

#include "core/Port.h"

namespace brigade
{

/// The spinner that blocks input while a request runs.
class LoadingIndicator : public Port<LoadingIndicator>
{
public:
    /// Blocks input until CloseCmdLoading, and shows the spinner after a delay in seconds.
    virtual void OpenCmdLoading(float /*delay*/) {}

    /// Ends what OpenCmdLoading began.
    virtual void CloseCmdLoading() {}
};

} // namespace brigade
