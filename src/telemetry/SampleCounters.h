#pragma once

#include <algorithm>
#include <vector>

namespace brigade
{

/// What a report covers.
enum class ReportWindow
{
    Minute,
    Battle
};

/// Sum, count and maximum of the samples of this second, this minute and the battle. No maximum is below 0.
template <class T>
struct SampleCounter
{
    struct Totals
    {
        T sum{};
        int count = 0;
        T max{};

        /// 0 without samples.
        T Average() const { return count == 0 ? 0 : sum / count; }
    };

    Totals PerSecond;
    Totals PerMinute;
    Totals PerAll;

    void Monitor(T value)
    {
        for (Totals* const window : {&PerSecond, &PerMinute, &PerAll})
            *window = {window->sum + value, window->count + 1, std::max(window->max, value)};
    }

    const Totals& Over(ReportWindow window) const { return window == ReportWindow::Minute ? PerMinute : PerAll; }

    void ClearSecond() { PerSecond = {}; }
    void ClearMinute() { PerMinute = {}; }
    void Clear() { *this = {}; }
};

using SingleMonitor = SampleCounter<int>;
using SingleMonitorDouble = SampleCounter<double>;

/// Keeps every sample of this minute and of the battle, for percentiles.
struct PercentMonitor
{
    std::vector<int> PerMinute;
    std::vector<int> PerAll;

    /// Makes room for a sample each second, for ten minutes.
    PercentMonitor()
    {
        PerMinute.reserve(61);
        PerAll.reserve(600);
    }

    void Monitor(int value)
    {
        PerMinute.push_back(value);
        PerAll.push_back(value);
    }

    const std::vector<int>& Over(ReportWindow window) const
    {
        return window == ReportWindow::Minute ? PerMinute : PerAll;
    }

    void ClearMinute() { PerMinute.clear(); }
    void Clear() { *this = {}; }
};

} // namespace brigade
