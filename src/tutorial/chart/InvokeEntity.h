#pragma once

#include "tutorial/chart/CommonInterface.h"

#include <exception>

namespace brigade
{

/// A node's function with its arguments. Here every failure of a function ends: the first is logged with step and
/// function, since a condition is polled ten times a frame.
class InvokeEntity
{
public:
    InvokeEntity(const CommonInterface& method, ChartArguments arguments)
        : Method(&method), OriParams(std::move(arguments))
    {
    }

    const CommonInterface* Method; ///< never null
    ChartArguments OriParams;

    /// Calls the function when it is an action.
    void Call(const std::string& stepId) const;

    /// Asks the function when it is a condition; else, and when it fails, false.
    bool Try(const std::string& stepId, FP dt) const;

private:
    void Report(const std::string& stepId, const std::exception& error) const;

    mutable bool mHasReported = false;
};

} // namespace brigade
