#pragma once

#include <stdexcept>

namespace brigade
{

/// A script's error, with its traceback.
class ScriptError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

} // namespace brigade
