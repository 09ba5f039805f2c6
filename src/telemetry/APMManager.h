#pragma once

#include "core/Singleton.h"
#include "sdk/records/SdkValue.h"

namespace brigade
{

/// Sends monitoring events. Parameters keep their types, and stay until the next start.
class APMManager : public Singleton<APMManager>
{
public:
    void Init() { IsInit = true; }

    /// Not implemented: throws std::logic_error.
    void Clear() override;

    void RUMStartParam() { mParaDic.clear(); }
    void RUMAddParam(const std::string& key, SdkValue value) { mParaDic[key] = std::move(value); }

    /// Sends the event with the parameters; a failure is logged.
    void RUM(const std::string& key);
    void RUMWithStart(const std::string& key);

    /// Marks a key in the device's preferences; true when it was not there.
    static bool IsFirstAndSet(const std::string& key);

    /// Describes the device to monitoring and analytics, once for each installation.
    void LogAppDeviceInfo();

private:
    SdkMap mParaDic;
};

} // namespace brigade
