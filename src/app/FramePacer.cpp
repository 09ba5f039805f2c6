#include "app/FramePacer.h"

#include "platform/device/Application.h"
#include "platform/device/Device.h"

#include <algorithm>

namespace brigade
{

namespace
{

std::chrono::nanoseconds PictureTime()
{
    // More pictures would only heat the processor.
    constexpr int MostWithoutGraphicsCard = 30;
    const int rate = Device::Current().hasSoftwareGraphics
                         ? std::min(Application::targetFrameRate, MostWithoutGraphicsCard)
                         : Application::targetFrameRate;
    return std::chrono::nanoseconds(std::chrono::seconds(1)) / std::max(rate, 1);
}

} // namespace

FramePacer::Clock::time_point FramePacer::AfterFrame(Clock::time_point start)
{
    constexpr auto ShortestFrame = std::chrono::milliseconds(2); // limits the CPU load of polling
    return start + ShortestFrame;
}

FramePacer::Clock::time_point FramePacer::AfterPicture(Clock::time_point now, bool hasWork)
{
    // No burst of pictures after a late one. Pending work gets the whole time between two.
    mNextPicture = hasWork ? now + PictureTime() : std::max(mNextPicture + PictureTime(), now);
    return hasWork ? now : mNextPicture;
}

} // namespace brigade
