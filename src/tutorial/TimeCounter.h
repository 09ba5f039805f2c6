#pragma once

namespace brigade
{

/// A countdown in seconds.
class TimeCounter
{
public:
    explicit TimeCounter(float seconds) : mCount(seconds) {}

    void Update(float delta) { mCount -= IsOver() ? 0 : delta; }
    bool IsOver() const { return mCount <= 0; }

private:
    float mCount;
};

} // namespace brigade
