#pragma once

#include <stdexcept>

namespace brigade
{

/// A mistake of the chart's author: a chart that cannot be read, or an argument that is missing or not in its form.
class ChartError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

} // namespace brigade
