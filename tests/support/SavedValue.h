#pragma once

#include <utility>

namespace brigade
{

/// Restores a global variable when it goes out of scope, so that a test leaves nothing behind.
template <class T>
class SavedValue
{
public:
    explicit SavedValue(T& variable) : mVariable(variable), mSaved(variable) {}
    ~SavedValue() { mVariable = std::move(mSaved); }
    SavedValue(const SavedValue&) = delete;
    SavedValue& operator=(const SavedValue&) = delete;

private:
    T& mVariable;
    T mSaved;
};

} // namespace brigade
