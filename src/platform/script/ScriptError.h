#pragma once

#include <stdexcept>

namespace brigade
{

/// What went wrong in a script, with the calls that led there.
class ScriptError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

} // namespace brigade
