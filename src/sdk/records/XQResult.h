/*
 * The common answer of asynchronous operations, a code with a message, and the constants that fill
 * it. More specific answers derive from XQResult and append its property table to their own, which
 * lets XQKVObject convert them as one flat object. A code and its message are tied by their names
 * alone, so a change to one calls for a look at the other.
 */
#pragma once

#include "sdk/records/XQKVObject.h"

namespace brigade
{

/// The codes of answers. Most come from the native side.
struct XQCode
{
    static constexpr int Success = 0;
    static constexpr int NET_Error = 10000;
    static constexpr int Init_Miss = 10003;
    static constexpr int Editor_Disable = 10004;
    static constexpr int Unknown = 10005;
    static constexpr int ConfigId_Error = 10006;
    // Not 0, so a caller that tests only for Success takes an offline login for a failure.
    static constexpr int Passport_Success_offline = 20000;
    // This code and Social_FB_Error have no text in XQMessage.
    static constexpr int Passport_Bind_Others = 20018;
    static constexpr int Passport_Miss_Login = 21001;
    static constexpr int Social_FB_Error = 41001;
    static constexpr int Social_FB_Cancelled = 41002;
    static constexpr int Social_FB_DetailFailed = 41003;
    static constexpr int Social_FB_MissInit = 41004;
};

/// The messages that go with the codes of the same names.
struct XQMessage
{
    static constexpr auto Success = "Success";
    static constexpr auto NET_Error = "Net error";
    static constexpr auto Init_Miss = "Missing init SDK";
    static constexpr auto Editor_Disable = "Editor disable";
    static constexpr auto Unknown = "Unknown error";
    static constexpr auto ConfigId_Error = "ConfigId error";
    static constexpr auto Passport_Success_offline = "[PASSPORT] Offline mode success";
    static constexpr auto Passport_Miss_Login = "[Passport] User not loggedin";
    static constexpr auto Social_FB_Cancelled = "[FB] User cancelled";
    static constexpr auto Social_FB_DetailFailed = "[FB] Get user data failed";
    static constexpr auto Social_FB_MissInit = "[FB] Missing init";
};

/// The answer of an asynchronous operation.
struct XQResult
{
    // The default is success, so an answer object that lacks "code" also reads as a success.
    int Code = 0; ///< 0 is success
    SdkText Message{};

    // The braces fill the members in the order of their declaration, so Code must stay ahead of
    // Message here and in the two functions below.
    static XQResult Success() { return {XQCode::Success, XQMessage::Success}; }
    static XQResult NetError() { return {XQCode::NET_Error, XQMessage::NET_Error}; }
    static XQResult Unknown() { return {XQCode::Unknown, XQMessage::Unknown}; }

    static auto Properties()
    {
        return std::tuple{SdkProperty{"code", &XQResult::Code}, SdkProperty{"message", &XQResult::Message}};
    }
};

/// The answer of a JSON POST.
struct XQDataResult : XQResult
{
    SdkText Payload{};
    std::optional<SdkMap> Data{};

    static auto Properties()
    {
        // The base table has to be joined by hand: a Properties() in a derived record hides that
        // of XQResult, and without the join code and message would drop out of the JSON.
        return std::tuple_cat(
            std::tuple{SdkProperty{"payload", &XQDataResult::Payload}, SdkProperty{"data", &XQDataResult::Data}},
            XQResult::Properties());
    }
};

} // namespace brigade
