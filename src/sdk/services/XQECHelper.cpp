/*
 * Starts the customer service library if an application id is configured and passes the language
 * and the player on to it. The language may be set before Init, which hands it over again; the
 * FAQs and the player need Init first and are otherwise only logged.
 */
#include "sdk/services/XQECHelper.h"

#include "sdk/XQInternal.h"
#include "sdk/XQLog.h"
#include "sdk/XQSDKConfig.h"
#include "sdk/ports/CustomerService.h"

namespace brigade
{

void XQECHelper::Init()
{
    CustomerService& service = CustomerService::Instance();
    XQLog::Log("Customer service SDK: " + service.Version());
    const std::string appId = XQSDKConfig::CustomerServiceAppId().value_or("");
    if (appId.empty())
        return;

    service.Init(XQSDKConfig::CustomerServiceAppKey().value_or(""), XQSDKConfig::CustomerServiceDomain().value_or(""),
                 appId);
    // Repeats a language that was set before the start; if none was, the call does nothing.
    SetLanguage(m_language);
    m_initialized = true;
}

void XQECHelper::ShowFAQs()
{
    if (CheckInitialized())
        CustomerService::Instance().ShowFAQs();
}

void XQECHelper::SetLanguage(const std::string& language)
{
    if (language.empty())
        return;
    m_language = language;
    CustomerService::Instance().SetLanguage(language);
}

void XQECHelper::SetPlayer(const XQPlayer& player)
{
    // A player set too early is not remembered, so the call must be made again after Init.
    if (CheckInitialized())
        CustomerService::Instance().SetUser(XQInternal::CurrentQvId().value_or(""), player.PlayerName.value_or(""),
                                            player.ServerId.value_or(""));
}

void XQECHelper::Shutdown()
{
    m_initialized = false;
    // The language is forgotten too, so it has to be set anew before the next Init can repeat it.
    m_language.clear();
}

bool XQECHelper::CheckInitialized()
{
    if (!m_initialized)
        XQLog::Log("Customer service SDK is not initialized");
    return m_initialized;
}

} // namespace brigade
