/*
 * Obtains the server configuration and serves its values, keeping everything in gServerConfig.
 * Init takes the override file if it exists; otherwise it starts FetchServerConfig, which races
 * one list of servers and, if that fails, a second one. An accepted answer replaces the parser and
 * the server list together, and the getters read from that parser. The download counters in the
 * list then decide the order in which GetResourceUrlOrder offers the servers.
 */
#include "client/config/ConfigServer.h"

#include "client/config/Config.h"
#include "client/config/INIParser.h"
#include "client/config/IniValues.h"
#include "client/config/SplashLogHelper.h"
#include "core/Debugger.h"
#include "framework/io/FastServerFetch.h"
#include "framework/io/NoticeDownload.h"
#include "framework/resources/ResManager.h"
#include "framework/scene/UtilsTime.h"
#include "platform/io/Files.h"
#include "platform/net/EchoRequest.h"
#include "platform/scene/Routine.h"

#include <algorithm>
#include <map>
#include <memory>
#include <stdexcept>

namespace brigade
{

namespace
{

constexpr const char* ServerSection = "CONFIG";

struct ServerConfigState
{
    std::optional<INIParser> parser;
    std::map<std::string, bool> bools;
    std::map<std::string, int> ints;
    std::map<std::string, uint64_t> longs;
    std::vector<ServerData> servers;
    std::vector<int> fetches; ///< the ids of their routines
};

ServerConfigState gServerConfig;

void AcceptServerConfig(INIParser parser, const std::vector<std::string>& servers)
{
    gServerConfig.parser = std::move(parser);
    gServerConfig.servers.clear();
    // The size before the push becomes the Index, so two servers get 0 and 1; their download
    // counters start at 0 again.
    for (const std::string& server : servers)
        gServerConfig.servers.push_back({static_cast<int>(gServerConfig.servers.size()), server});
}

/// Races the servers of one list, and accepts the first good answer.
Routine<bool> CheckServerPaths(std::vector<std::string> servers)
{
    struct Answer
    {
        std::optional<std::string> text;
        int server;
    };

    // The racer outlives this routine: it goes on to judge the slower servers.
    const auto first = std::make_shared<std::optional<Answer>>();
    UtilsTime::Start("CheckServerPaths");
    FastServerFetch::Init(servers, ConfigServer::CONFIG_SERVER,
                          [first](std::optional<std::string> text, int server)
                          {
                              // The first call decides even when it brings no text; later ones
                              // change nothing.
                              if (!*first)
                                  *first = Answer{std::move(text), server};
                          });
    while (!*first)
        co_await NextFrame();

    const float seconds = UtilsTime::Stop("CheckServerPaths");
    const Answer& answer = **first;
    if (!answer.text)
        co_return false;
    INIParser parser;
    parser.OpenFromString(IniValues::DecodeFile(*answer.text));
    AcceptServerConfig(std::move(parser), servers);
    SplashLogHelper::Log(
        LOG_POINT::ConfigServerSucccess,
        {{"param_1", servers[answer.server]}, {"param_2", *answer.text}, {"param_3", fmt::format("{:.2f}", seconds)}});
    co_return true;
}

/// Tells those who read the log points whether the device has any network at all.
Routine<> TestPing(std::string address)
{
    // 21 waits of 0.1 seconds give up after about 2.1 seconds, before the request's own 5000 ms
    // run out, so an unfinished echo is reported with -1 and "False".
    constexpr int MaxWaits = 21;
    constexpr int TimeoutMs = 5000;
    const EchoRequest echo(address, TimeoutMs);
    for (int waits = 0; waits < MaxWaits && !echo.IsDone(); ++waits)
        co_await WaitRealSeconds(0.1);

    const bool isDone = echo.IsDone();
    if (isDone && !echo.Error().empty())
    {
        Debugger::LogError(echo.Error());
        SplashLogHelper::Log(LOG_POINT::ConfigServerErrorPing, {{"param_5", echo.Error()}});
        co_return;
    }
    const int time = isDone ? echo.RoundTripMs().value_or(-1) : -1;
    SplashLogHelper::Log(
        LOG_POINT::ConfigServerErrorPing,
        {{"param_1", address}, {"param_2", std::to_string(time)}, {"param_3", isDone ? "True" : "False"}});
}

Routine<> FetchServerConfig(ConfigServer::Callback callback)
{
    bool isFetched = co_await CheckServerPaths(IniValues::List(Config::Get("cdn_path")));
    if (!isFetched)
    {
        // The echo only reports; whatever it finds, the second list is tried next, delayed by the
        // wait.
        if (const std::string address = Config::Get("ping_address"); !address.empty())
            co_await TestPing(address);
        isFetched = co_await CheckServerPaths(IniValues::List(Config::Get("ip_path")));
    }
    callback(isFetched);
}

bool OpenServerConfigOverride(const std::string& path)
{
    try
    {
        INIParser parser;
        parser.Open(path);
        // Reached only when Open did not throw, so an unreadable file leaves the former parser in
        // place; Init does not turn to the network then.
        AcceptServerConfig(std::move(parser), IniValues::List(Config::Get("cdn_path")));
        return true;
    }
    catch (const std::runtime_error& error)
    {
        Debugger::LogError(error.what());
        return false;
    }
}

template <class Value>
Value ReadServerValue(std::string_view getter, const std::string& key, Value fallback)
{
    if (!gServerConfig.parser)
        return fallback;
    // A missing key is only logged here; the read below still runs and gives the fallback. A value
    // of the wrong type gives it too, without a log line.
    if (!gServerConfig.parser->IsKeyExists(ServerSection, key))
        Debugger::LogError("ConfigServer {0} {1}", getter, key);
    return gServerConfig.parser->ReadValue(ServerSection, key, fallback);
}

template <class Value, class Read>
Value CachedServerValue(std::map<std::string, Value>& cache, const std::string& key, Read read)
{
    if (const auto cached = cache.find(key); cached != cache.end())
        return cached->second;
    const Value value = read();
    // Without a configuration the value is just the fallback; caching it would hide the real value
    // once the configuration arrives.
    if (gServerConfig.parser)
        cache[key] = value;
    return value;
}

} // namespace

std::string ServerData::ToString() const
{
    return fmt::format("{0} / {1} / {2}", Index, Server, DownloadSize);
}

void ConfigServer::Init(Callback callback)
{
    if (!callback)
        throw std::invalid_argument("ConfigServer::Init needs a callback");
    SplashLogHelper::Log(LOG_POINT::ConfigServerStart);
    gServerConfig.servers.clear();

    const std::string path = ResManager::persistentDataPath() + "/" + PRE_CONFIG_SERVER;
    if (Files::Exists(path))
    {
        SplashLogHelper::Log(LOG_POINT::ConfigServerLocal);
        // Here the callback runs before Init returns, so the caller must be ready for it by then.
        return callback(OpenServerConfigOverride(path));
    }
    gServerConfig.fetches.push_back(Routines::Start(FetchServerConfig(std::move(callback))));
}

void ConfigServer::ReInit(Callback callback)
{
    gServerConfig.servers.clear();
    // AcceptServerConfig does not touch the caches, so without this the values of the former
    // configuration would outlive it.
    gServerConfig.bools.clear();
    gServerConfig.ints.clear();
    gServerConfig.longs.clear();
    NoticeDownload::Clear();
    Init(std::move(callback));
}

void ConfigServer::Shutdown()
{
    // The state is emptied before the first routine is stopped; the loop runs over the ids of the
    // old state, those of finished fetches included.
    for (const int fetch : std::exchange(gServerConfig, {}).fetches)
        Routines::Stop(fetch);
}

std::string ConfigServer::Get(const std::string& key)
{
    return ReadServerValue("Get", key, std::string());
}

bool ConfigServer::GetBool(const std::string& key)
{
    // Compares the text itself, since the parser's bool overload accepts integers only and would
    // not read the word "true".
    return CachedServerValue(gServerConfig.bools, key, [&] { return Get(key) == "true"; });
}

int ConfigServer::GetInt(const std::string& key)
{
    return CachedServerValue(gServerConfig.ints, key, [&] { return ReadServerValue("GetInt", key, -1); });
}

uint64_t ConfigServer::GetLong(const std::string& key)
{
    return CachedServerValue(gServerConfig.longs, key, [&] { return ReadServerValue("GetLong", key, uint64_t{0}); });
}

std::string ConfigServer::GetConfigUrl(const std::string& server)
{
    return server + "/" + Config::Get("apk_ver") + "/" + Config::Get("channel");
}

std::optional<std::string> ConfigServer::GetResourceUrl(const std::string& server)
{
    const std::string version = Get("res_ver");
    if (!IniValues::PlainInt(version))
        return std::nullopt;
    return GetConfigUrl(server) + "/" + version;
}

std::optional<std::string> ConfigServer::GetResourceUrl(int index)
{
    // The index is a position in the current order, not a ServerData::Index; the two may differ
    // once the list has been sorted.
    if (index < 0 || index >= std::ssize(gServerConfig.servers))
        return std::nullopt;
    return GetResourceUrl(gServerConfig.servers[index].Server);
}

std::vector<ServerData> ConfigServer::GetResourceUrlOrder()
{
    // Equal sizes keep their order: with 0, 500 and 0 bytes, the servers 0, 1 and 2 come out as 1,
    // 0, 2.
    std::ranges::stable_sort(gServerConfig.servers, std::greater(), &ServerData::DownloadSize);
    return gServerConfig.servers;
}

void ConfigServer::FreshDownloadSize(int index, int64_t size)
{
    std::vector<ServerData>& servers = gServerConfig.servers;
    if (servers.empty())
        return;
    // Searched by Index because sorting may have moved the server. The fallback to the front
    // relies on the check for an empty list above.
    const auto server = std::ranges::find(servers, index, &ServerData::Index);
    (server != servers.end() ? *server : servers.front()).DownloadSize += size;
}

} // namespace brigade
