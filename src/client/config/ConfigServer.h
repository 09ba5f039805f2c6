#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace brigade
{

/// A content server, and how much it has delivered in this process.
struct ServerData
{
    int Index = 0; ///< its place in the local configuration's list, which it keeps when the list is reordered
    std::string Server;
    int64_t DownloadSize = 0; ///< in bytes

    std::string ToString() const;
};

/// The server configuration, fetched from whichever content server answers first, and the list of those servers.
class ConfigServer
{
public:
    /// Told whether there is a configuration.
    using Callback = std::function<void(bool)>;

    static constexpr const char* CONFIG_SERVER = "configserver.bytes";
    static constexpr const char* PRE_CONFIG_SERVER = "pre_configserver.bytes"; ///< in the writable folder; overrides it

    /// Asks the servers of "cdn_path", then those of "ip_path". What was read before stays cached. Throws
    /// std::invalid_argument without a callback.
    static void Init(Callback callback);

    /// The same, with the caches emptied.
    static void ReInit(Callback callback);

    /// Forgets the configuration. Fetches that still run change nothing, and never call back.
    static void Shutdown();

    /// A value of the section "CONFIG". A missing key is logged and gives empty, false, -1 or 0; without a
    /// configuration every key gives that silently. Only "true" is true.
    static std::string Get(const std::string& key);
    static bool GetBool(const std::string& key);
    static int GetInt(const std::string& key);
    static uint64_t GetLong(const std::string& key);

    /// The folder of a server that holds the configuration of this build.
    static std::string GetConfigUrl(const std::string& server);

    /// The folder of a server that holds the resources; nothing when the served "res_ver" is no number.
    static std::optional<std::string> GetResourceUrl(const std::string& server);

    /// The same for a place in the list as it is ordered now; nothing beyond its end.
    static std::optional<std::string> GetResourceUrl(int index);

    /// Reorders the list, the server that delivered most first, and gives a copy.
    static std::vector<ServerData> GetResourceUrlOrder();

    /// Credits bytes to the server with that Index; if there is none, to the first.
    static void FreshDownloadSize(int index, int64_t size);
};

} // namespace brigade
