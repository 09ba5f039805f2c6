#pragma once

#include <stdexcept>
#include <string>

namespace brigade
{

/// The object that a test has looked for; throws when there is none, so that only this test fails.
template <class T>
T& Existing(T* object, const std::string& name = "what the test looks for")
{
    if (!object)
        throw std::out_of_range(name + " is missing");
    return *object;
}

} // namespace brigade
