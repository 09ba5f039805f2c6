#pragma once

#include "sdk/records/AccountRecords.h"

namespace brigade
{

/// Starts customer service from the SDK's configuration and tells it who plays. Without an application id it stays off.
class XQECHelper
{
public:
    static void Init();
    static void ShowFAQs();

    /// Passes the language on at once, and again after Init. An empty one is ignored.
    static void SetLanguage(const std::string& language);
    static void SetPlayer(const XQPlayer& player);

    /// Back to the state before Init.
    static void Shutdown();

private:
    /// Logs when it is not.
    static bool CheckInitialized();

    static inline bool m_initialized = false;
    static inline std::string m_language;
};

} // namespace brigade
