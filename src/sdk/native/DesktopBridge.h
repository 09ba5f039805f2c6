#pragma once

#include "platform/device/AndroidObject.h"
#include "sdk/records/AccountRecords.h"

namespace brigade
{

/// Stands in for the native SDK where there is no Android. It starts, grants permissions, logs events by name and logs
/// a guest in under an id that it keeps in the writable folder. When that cannot be read, another guest plays for this
/// run, under XQCode::Passport_Success_offline; when it cannot be written, so does a new one. Whatever needs a store, a
/// social platform or a push service fails with XQCode::Editor_Disable. Answers go through the inbox.
class DesktopBridge : public AndroidObject
{
public:
    /// Reads the SDK's configuration from "SDKConfig_Editor.json" in the writable folder, else in the package. There
    /// need not be one.
    DesktopBridge();

    Value Invoke(std::string_view method, const std::vector<Value>& arguments) override;

private:
    Value Query(std::string_view method) const;
    void Request(std::string_view method, const std::vector<Value>& arguments);
    XQPassportResult FindGuest();
    void LogIn(XQPassportHandlerType type, const XQPassportResult& result);

    std::string mConfig;
    std::optional<XQUser> mUser;         ///< who is logged in
    std::optional<XQUser> mPassingGuest; ///< the account of this run, unless one was stored before
};

} // namespace brigade
