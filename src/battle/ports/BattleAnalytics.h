#pragma once

#include "core/Port.h"

#include <span>
#include <string>
#include <string_view>
#include <variant>

namespace brigade
{

/// One value of an analytics event. Its texts are valid during the call.
struct AnalyticsParam
{
    std::string_view key;
    std::variant<int, std::string_view> value;
};

/// The analytics and monitoring services. They only listen.
class BattleAnalytics : public Port<BattleAnalytics>
{
public:
    using Params = std::span<const AnalyticsParam>;

    /// An analytics event.
    virtual void LogAppEvent(std::string_view /*name*/, Params /*params*/) {}

    /// A business-intelligence event, without a first-time mark.
    virtual void LogAppQdaEvent(std::string_view /*name*/, Params /*params*/) {}

    /// A monitoring event.
    virtual void RUM(std::string_view /*name*/, Params /*params*/) {}

    /// The server's id of the battle, as the performance monitor keeps it.
    virtual std::string ServerBattleUid() { return {}; }
};

} // namespace brigade
