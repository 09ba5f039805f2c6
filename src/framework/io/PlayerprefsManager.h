#pragma once

#include "platform/io/Preferences.h"

#include <string>
#include <string_view>

namespace brigade
{

/// The facade of the persistent preferences. A missing key reads as the caller's fallback.
class PlayerprefsManager
{
public:
    static void SetInt(std::string_view key, int value) { Store().Set(WarpKey(key), value); }
    static int GetInt(std::string_view key, int fallback) { return Store().Get(WarpKey(key), fallback); }

    static void SetFloat(std::string_view key, float value) { Store().Set(WarpKey(key), value); }
    static float GetFloat(std::string_view key, float fallback) { return Store().Get(WarpKey(key), fallback); }

    static void SetString(std::string_view key, std::string value) { Store().Set(WarpKey(key), std::move(value)); }
    static std::string GetString(std::string_view key, std::string fallback)
    {
        return Store().Get(WarpKey(key), std::move(fallback));
    }

    /// A bool is kept as the int 1 or 0; any other int reads as false.
    static void SetBool(std::string_view key, bool value) { SetInt(key, value ? 1 : 0); }
    static bool GetBool(std::string_view key, bool fallback) { return GetInt(key, fallback ? 1 : 0) == 1; }

    static bool HasKey(std::string_view key) { return Store().Has(WarpKey(key)); }
    static void Delete(std::string_view key) { Store().Delete(key); }

    /// Forgets every value of the application.
    static void Clear() { Store().Clear(); }

    /// Writes what changed to the device now, and answers why that failed; empty when it did not.
    static std::string Save() { return Store().Save(); }

    /// The key under which a value of the current player is kept. All players of a device share theirs.
    static std::string_view WrapRoleId(std::string_view key) { return key; }

private:
    static Preferences& Store() { return Preferences::OfDevice(); }

    /// Keys with this mark belong to the device, whoever plays.
    static std::string_view WarpKey(std::string_view key)
    {
        return key.find("T_KEY") != std::string_view::npos ? key : WrapRoleId(key);
    }
};

} // namespace brigade
