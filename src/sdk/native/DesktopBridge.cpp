/*
 * Plays the part of the SDK's bridge object on a desktop. Invoke passes each call to Request,
 * which does the work and posts answers to the inbox under the names that XQSDKCallback listens
 * for, and then to Query, which returns values directly. Login and reset keep one guest account in
 * a file, and mUser holds whoever is logged in. Requests that need an outside service are answered
 * with a refusal, so that their handlers still get an answer.
 */
#include "sdk/native/DesktopBridge.h"

#include "core/Console.h"
#include "platform/device/Device.h"
#include "platform/io/Files.h"
#include "platform/io/FolderLock.h"
#include "sdk/XQLog.h"
#include "sdk/XQUtils.h"
#include "sdk/native/NativeNames.h"
#include "sdk/native/SdkInbox.h"

#include <fmt/core.h>

#include <cstdio>
#include <filesystem>
#include <random>

namespace brigade
{

namespace
{

/// The requests that can only fail, and the message that answers each.
constexpr std::pair<std::string_view, std::string_view> Refused[] = {
    {BridgeMethod::LocalizedProducts, NativeMessage::Products},
    {BridgeMethod::HistoryOrders, NativeMessage::HistoryOrders},
    {BridgeMethod::Invite, NativeMessage::Invite},
    {BridgeMethod::ShareLink, NativeMessage::ShareLink},
    {BridgeMethod::SharePhoto, NativeMessage::SharePhoto},
    {BridgeMethod::Request, NativeMessage::Request},
    {BridgeMethod::Friends, NativeMessage::Friends},
    {BridgeMethod::ShowWebView, NativeMessage::WebView},
    {BridgeMethod::ShowSurvey, NativeMessage::Survey}};

XQResult Unavailable()
{
    return {XQCode::Editor_Disable, XQMessage::Editor_Disable};
}

template <class Type, class Result>
void PostEnvelope(std::string_view message, Type type, const Result& result)
{
    // The type travels as a number beside the result, which is the form that XQSDKCallback reads
    // for passport and payment messages.
    const SdkValue envelope = MakeSdkMap({{"type", static_cast<int>(type)}, {"result", XQKVObject::KeyValues(result)}});
    SdkInbox::Post(message, envelope.ToJson());
}

/// A file of its own, since the preferences are cleared whenever another package is installed.
std::string GuestPath()
{
    return Files::WritableFolder() + "/sdk_guest.json";
}

std::optional<XQUser> ReadGuest(const std::string& text)
{
    const auto stored = SdkValue::ParseMap(text);
    const SdkValue* const id = stored ? stored->Find("qvId") : nullptr;
    const SdkValue* const time = stored ? stored->Find("createTime") : nullptr;
    // The id must read as a 64-bit integer, or the account counts as damaged. The time only has to
    // be present, and one that is no integer becomes 0.
    if (!id || !id->ToInt64() || !time)
        return std::nullopt;
    return XQUser{.ClientId = id->ToText(), .QvId = id->ToText(), .CreateTime = time->ToInt64().value_or(0)};
}

std::optional<XQUser> StoredGuest()
{
    // This only looks and creates nothing, so there is no guest before the first one has been
    // stored.
    return Files::Exists(GuestPath()) ? ReadGuest(Files::Read(GuestPath()).value_or("")) : std::nullopt;
}

XQUser NewGuest()
{
    std::random_device entropy;
    // The bounds give ids of exactly fifteen digits, from 100000000000000 to 999999999999999.
    // There is no leading zero, and the text passes the integer check in ReadGuest.
    const std::string id = std::to_string(std::uniform_int_distribution<int64_t>(1e14, 1e15 - 1)(entropy));
    // The creation time is in whole seconds: 1700000000123 milliseconds become 1700000000.
    return {.ClientId = id, .QvId = id, .CreateTime = XQUtils::Timestamp() / 1000, .IsNew = true};
}

bool Store(const XQUser& guest)
{
    // Only the id and the time are kept. ReadGuest fills the client id from the same "qvId", and
    // IsNew is left out, so a guest read from the file is not announced as new.
    const SdkValue stored = MakeSdkMap({{"qvId", guest.QvId}, {"createTime", guest.CreateTime}});
    return Files::Write(GuestPath(), stored.ToJson());
}

} // namespace

DesktopBridge::DesktopBridge()
{
    // The writable folder comes first, so a file there overrides the packaged one. If it is empty
    // or cannot be read, mConfig stays empty and the packaged file gets its turn.
    for (const std::string& folder : {Files::WritableFolder(), Files::PackagedFolder()})
        if (const std::string path = folder + "/SDKConfig_Editor.json"; mConfig.empty() && Files::Exists(path))
            mConfig = Files::Read(path).value_or("");
}

AndroidObject::Value DesktopBridge::Invoke(std::string_view method, const std::vector<Value>& arguments)
{
    // Both run for every call, but no method name is known to both. A request therefore returns a
    // default Value, and its answer comes later through the inbox.
    Request(method, arguments);
    return Query(method);
}

AndroidObject::Value DesktopBridge::Query(std::string_view method) const
{
    if (method == BridgeMethod::GetSDKVersion || method == BridgeMethod::GetAppVersion)
        return Device::Current().applicationVersion;
    if (method == BridgeMethod::GetDeviceId)
        return Device::Current().uniqueId;
    if (method == BridgeMethod::GetConfigAttrs)
        return mConfig;
    // Both questions have one answer, since a guest's client id and QvId are the same text. With
    // nobody logged in, the default Value at the end is returned.
    if (mUser && (method == BridgeMethod::GetCurrentUserId || method == BridgeMethod::GetCurrentClientId))
        return *mUser->QvId;
    // This reads the file rather than mUser, so it works before login, and a guest who could not
    // be stored does not appear here.
    if (const auto guest = method == BridgeMethod::GetOfflineUser ? StoredGuest() : std::nullopt)
        return XQKVObject::ToJSON(*guest);
    return {};
}

void DesktopBridge::Request(std::string_view method, const std::vector<Value>& arguments)
{
    using enum XQPassportHandlerType;
    // Null when there is no first argument or it is no int. A login without a type is thus refused
    // like one through an outside account.
    const int* const type = arguments.empty() ? nullptr : std::get_if<int>(&arguments[0]);
    const bool isAsGuest =
        type && (XQLoginType(*type) == XQLoginType::Auto || XQLoginType(*type) == XQLoginType::Guest);

    if (method == BridgeMethod::Login && isAsGuest)
        LogIn(Login, FindGuest());
    else if (method == BridgeMethod::Login)
        PostEnvelope(NativeMessage::Passport, Login, Unavailable());
    else if (method == BridgeMethod::ResetAccount && arguments.empty())
    {
        // The old account stays when the new one cannot be kept.
        const XQUser guest = NewGuest();
        // The file is written before the user changes. A failed result carries no user, and LogIn
        // then leaves mUser alone.
        LogIn(Reset,
              Store(guest) ? XQPassportResult{XQResult::Success(), guest} : XQPassportResult{XQResult::Unknown()});
    }
    else if (method == BridgeMethod::ResetAccount)
        PostEnvelope(NativeMessage::Passport, Reset, Unavailable());
    else if (method == BridgeMethod::SwitchAccount)
        PostEnvelope(NativeMessage::Passport, Switch, Unavailable());
    else if (method == BridgeMethod::BindAccount)
        PostEnvelope(NativeMessage::Passport, Bind, Unavailable());
    else if (method == BridgeMethod::Logout)
    {
        // The file stays, so the next guest login finds the stored account again.
        mUser.reset();
        PostEnvelope(NativeMessage::Passport, Logout, XQResult::Success());
    }
    else if (method == BridgeMethod::Pay)
        PostEnvelope(NativeMessage::Payment, XQPaymentHandlerType::Pay, Unavailable());
    else if (method == BridgeMethod::Exit)
        SdkInbox::Post(NativeMessage::Exit, XQKVObject::ToJSON(XQResult::Success()));
    else if (method == BridgeMethod::HasGranted)
    {
        // Two requests share this call, and two the next: both get their answer.
        SdkInbox::Post(NativeMessage::HasGranted, "1");
        SdkInbox::Post(NativeMessage::Authorized, "1");
    }
    else if (method == BridgeMethod::OpenNotificationSetting)
    {
        // XQSDKCallback reads "1" as true and "0" as false: the permission is granted, but there
        // is no push registration.
        SdkInbox::Post(NativeMessage::RequestAuthorization, "1");
        SdkInbox::Post(NativeMessage::RegistNotifications, "0");
    }
    else if (method == BridgeMethod::TraceEvent && type && arguments.size() > 1)
    {
        // An attribution event goes by its token.
        const std::string* const name =
            XQEventType(*type) == XQEventType::ADJ ? nullptr : std::get_if<std::string>(&arguments[1]);
        // The second argument is looked at only for its type. If it is no string, the line says
        // "attribution" as well.
        XQLog::Log(fmt::format("Event on channel {}: {}", *type, name ? *name : "attribution"));
    }

    // None of these names has a branch above, so no request is answered twice. The refusal is a
    // bare record here, because these receivers expect no envelope.
    for (const auto& [request, answer] : Refused)
        if (method == request)
            SdkInbox::Post(answer, XQKVObject::ToJSON(Unavailable()));
}

XQPassportResult DesktopBridge::FindGuest()
{
    // Two windows that start together must agree on one account.
    const FolderLock lock(Files::WritableFolder());
    // A file that nobody may look at is there all the same.
    std::error_code ignored;
    const bool isStored = std::filesystem::status(GuestPath(), ignored).type() != std::filesystem::file_type::not_found;
    // Together, isStored and text tell three cases apart: no file, a file that cannot be read, and
    // a file whose text is no account. The lock is held until the method returns, so the check,
    // the renaming and the writing below belong together.
    const auto text = isStored ? Files::Read(GuestPath()) : std::nullopt;
    if (const auto guest = ReadGuest(text.value_or("")))
        return {XQResult::Success(), guest};

    // The account may be readable again tomorrow, and a server knows the player by it.
    if (!mPassingGuest)
        mPassingGuest = NewGuest();
    // The unreadable file is left as it is. Further logins in this run get the same mPassingGuest,
    // so the player's id does not change between them.
    if (isStored && !text)
        return {{XQCode::Passport_Success_offline, "cannot read " + GuestPath()}, mPassingGuest};

    if (isStored)
    {
        Console::Write(LogLevel::Error, "The guest's account is damaged and starts anew: " + GuestPath());
        // The damaged file is moved aside before Store writes to the same path, which keeps its
        // text for a later look.
        std::rename(GuestPath().c_str(), (GuestPath() + ".damaged").c_str());
    }
    // The result is not needed: if writing fails, mPassingGuest still serves this run.
    Store(*mPassingGuest);
    return {XQResult::Success(), mPassingGuest};
}

void DesktopBridge::LogIn(XQPassportHandlerType type, const XQPassportResult& result)
{
    // The user is set before the message is posted, so a handler that asks for the current id
    // already gets the new one.
    if (result.User)
        mUser = result.User;
    PostEnvelope(NativeMessage::Passport, type, result);
}

} // namespace brigade
