/*
 * Answers two method names from the device itself, the application version and the memory share,
 * and gives an empty Value for everything else.
 */
#include "platform/device/AndroidObject.h"

#include "platform/device/Device.h"

#include <fstream>

namespace brigade
{

namespace
{

/// The process's proportional share of the memory, in kilobytes.
int ProportionalMemory()
{
    std::ifstream facts("/proc/self/smaps_rollup");
    int kilobytes = 0;
    // The whole word must match, so a longer label that merely starts alike is passed over. An
    // unreadable file gives 0.
    for (std::string word; facts >> word;)
        if (word == "Pss:" && facts >> kilobytes)
            break;
    return kilobytes;
}

} // namespace

AndroidObject::Value AndroidObject::Invoke(std::string_view method, const std::vector<Value>& /*arguments*/)
{
    if (method == "GetVersion")
        return Device::Current().applicationVersion;
    if (method == "GetPSS")
        return ProportionalMemory();
    return {};
}

AndroidObject::Value AndroidObject::Field(std::string_view /*name*/)
{
    return {};
}

} // namespace brigade
