#pragma once

#include "core/Singleton.h"
#include "sdk/records/SdkValue.h"

#include <memory>

namespace brigade
{

class Tween;

/// Sends analytics, business-intelligence and attribution events. Parameters stay until the next start.
class DataStatManager : public Singleton<DataStatManager>
{
public:
    /// Not implemented: throws std::logic_error.
    void Clear() override;

    // Analytics, on the channels that the package's distribution channel allows.

    void StartParam() { m_paraDic.clear(); }
    void AddParam(const std::string& key, SdkValue value) { m_paraDic[key] = std::move(value); }

    /// The first time on this device, "FT_" + logEvent goes before it.
    void LogAppEvent(const std::string& logEvent);
    void LogAppEventWithStart(const std::string& logEvent);

    /// Tells which function has switched the client into a battle.
    void LogAppEventChangeState2GamePlay(const std::string& className, const std::string& functionName);

    // Business intelligence.

    void StartQdaParam() { m_qdaParaDic.clear(); }

    /// Stores the value's text form; null stays null.
    void AddQdaParam(const std::string& key, const SdkValue& value);

    /// With `firstTime`, "first_time" tells whether this device has sent the event before.
    void LogAppQdaEvent(const std::string& logEvent, bool firstTime);
    void LogAppQdaEventWithStart(const std::string& logEvent, bool firstTime);

    // Attribution.

    /// Sends one of the known events under its token, the local configuration's "adjust_token_" + typ.
    void Track(const std::string& typ);

    /// Tracks "newcomer_over_30min" half an hour after the first call.
    void NewComerOver30min();

private:
    SdkMap m_paraDic;
    SdkMap m_qdaParaDic;
    std::shared_ptr<Tween> mNewComerOver30minSequence; ///< null until the timer is armed
};

} // namespace brigade
