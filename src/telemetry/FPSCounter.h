#pragma once

#include "platform/scene/Component.h"

#include <string>
#include <string_view>

namespace brigade
{

/// Shows the frame rate in the label of its object, above the lines that others append. The P key switches it.
class FPSCounter : public Component
{
public:
    /// Seconds between two refreshes.
    static constexpr float FpsMeasurePeriod = 0.5f;

    static void ClearAppend() { mStringBuilder.clear(); }
    static void AppendCount(std::string_view key, int times);
    static void AppendFrameCost(std::string_view key, double milliseconds);
    static void AppendOption(int times) { AppendCount("Option", times); }
    static void AppendOptionRecv(int times) { AppendCount("Recv", times); }
    static void AppendFrameCache(int times) { AppendCount("Cache", times); }
    static void AppendFrameEmpty(int times) { AppendCount("Empty", times); }
    static void AppendStepClient(int step) { AppendCount("Client", step); }
    static void AppendStepView(int step) { AppendCount("View", step); }
    static void AppendStepServer(int step) { AppendCount("Server", step); }

    void Update() override;

private:
    static inline std::string mStringBuilder;

    int mFpsAccumulator = 0;
    float mTimeAccumulator = 0;
    float mTimeLeft = 0;
};

} // namespace brigade
