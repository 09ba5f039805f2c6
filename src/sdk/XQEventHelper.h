#pragma once

#include "sdk/records/StoreRecords.h"

namespace brigade
{

/// Names of in-app advertising events, for callers; the client sends none itself.
struct XQEventKey
{
    static constexpr auto IAA_Ad_Request = "iaa_ad_request";
    static constexpr auto IAA_Ad_Request_AdUnit = "iaa_ad_request_adunit";
    static constexpr auto IAA_Ad_Request_Result = "iaa_ad_request_result";
    static constexpr auto IAA_Imps = "iaa_imps";
    static constexpr auto IAA_Imps_Result = "iaa_imps_result";
    static constexpr auto IAA_Completion = "iaa_completion";
    static constexpr auto IAA_Click = "iaa_click";
    static constexpr auto IAA_Click_Result = "iaa_click_result";
    static constexpr auto IAA_Promot = "iaa_prompt";
    static constexpr auto IAA_Reward_Grant = "iaa_reward_grant";
    static constexpr auto IAA_Promot_Id = "iaa_promot_id";
    static constexpr auto IAA_Btn_ABTest = "iaa_btn_abtest";
};

/// The SDK's own events. A KPI event that cannot be sent is logged, and throws nothing.
class XQEventHelper
{
public:
    /// Sends a KPI event to the in-house analytics, and then with the KPI attributes to monitoring.
    static void TraceKPIEvent(const std::string& eventName, SdkMap payload = {});

    static void TraceLaunch();
    static void TraceLogin() { TraceKPIEvent("login"); }
    static void TraceNewUser() { TraceKPIEvent("new_user"); }

    /// A purchase that the native side reports on its own.
    static void TracePurchased(const XQOrder& order) { TraceKPIEvent("purchased", PurchaseOf(order)); }

    /// A payment that the game asked for.
    static void TracePayment(const XQOrder& order) { TraceKPIEvent("payment", PurchaseOf(order)); }

    /// Whether the network is reachable at a point of the application's life.
    static void TraceNetwork(const std::string& point);

    /// Sends an in-app-ad event to the attribution service, under the configured token.
    static void TraceISADJEvent(const std::string& ev, SdkMap& payload);

private:
    static SdkMap PurchaseOf(const XQOrder& order);
};

} // namespace brigade
