/*
 * Builds the payloads of the SDK's events and hands them to the analytics, monitoring and
 * attribution channels. Launch and network events go through TraceKPIEvent, which shields its
 * callers from failures, while TraceISADJEvent calls XQInternal unshielded.
 */
#include "sdk/XQEventHelper.h"

#include "sdk/XQInternal.h"
#include "sdk/XQLog.h"
#include "sdk/XQSDKConfig.h"
#include "sdk/XQUtils.h"
#include "sdk/services/XQNetwork.h"
#include "sdk/services/XQRUMHelper.h"

namespace brigade
{

void XQEventHelper::TraceKPIEvent(const std::string& eventName, SdkMap payload)
{
    payload["msg_type"] = eventName;
    XQLog::Try([&] { XQInternal::TraceEvent(XQEventType::QDA, "qda", payload); });
    // A separate Try, so that monitoring still gets the event when the first send fails.
    XQLog::Try(
        [&]
        {
            // Added only after the first send, which goes without them; an attribute replaces a
            // payload value of the same key.
            for (const auto& [key, value] : XQInternal::KPIAttrs().value_or(SdkMap()))
                payload[key] = value;
            XQRUMHelper::TraceEvent("kpi", payload);
        });
}

void XQEventHelper::TraceLaunch()
{
    TraceKPIEvent("launch", XQUtils::DeviceExtAttrs());
}

void XQEventHelper::TraceNetwork(const std::string& point)
{
    const char* const status = XQNetwork::Reachable() == XQReachable::None ? "0" : "1";
    TraceKPIEvent("network", MakeSdkMap({{"point", point}, {"status", status}, {"ts", XQUtils::Timestamp()}}));
}

// Leaves "msg_type" set in the caller's map.
void XQEventHelper::TraceISADJEvent(const std::string& ev, SdkMap& payload)
{
    payload["msg_type"] = ev;
    XQInternal::TraceEvent(XQEventType::ADJ, XQSDKConfig::AdjustIAA_IS(), payload);
}

// Absent fields become empty strings, so each key is present in every purchase.
SdkMap XQEventHelper::PurchaseOf(const XQOrder& order)
{
    return MakeSdkMap({{"currency", order.Currency.value_or("")},
                       {"amount", order.Amount},
                       {"transaction_id", order.TransactionId.value_or("")},
                       {"payment_processor", "googleplay"},
                       {"iap_product_id", order.ProductId.value_or("")},
                       {"order_id", order.OrderId.value_or("")},
                       {"action", "success"}});
}

} // namespace brigade
