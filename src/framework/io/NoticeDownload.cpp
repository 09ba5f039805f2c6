/*
 * Asks the configured hosts for a notice one after the other and hands the first usable answer to
 * a callback. The two public calls differ only in the kind they pass to one shared routine. That
 * routine reads the hosts and the path on first use and keeps them in a variable of this unit, so
 * later downloads reuse them until Clear is called.
 */
#include "framework/io/NoticeDownload.h"

#include "core/Console.h"
#include "framework/io/HttpHelper.h"
#include "framework/ports/ConfigValues.h"
#include "framework/ports/LoadingIndicator.h"

#include <fmt/format.h>
#include <vector>

namespace brigade
{

namespace
{

enum class Kind
{
    Text,
    Bytes
};

/// Where the notices are: the hosts, and the path below each. No hosts when the server configuration is incomplete.
struct Configuration
{
    std::vector<std::string> hosts;
    std::string path;
};

std::optional<Configuration> sConfiguration; ///< none until a download needs it

std::vector<std::string> Split(const std::string& text, char separator)
{
    // Starting with one part means that a text without the separator comes back whole; "a|b" gives
    // "a" and "b".
    std::vector<std::string> parts(1);
    for (const char letter : text)
        if (letter == separator)
            parts.emplace_back();
        else
            parts.back() += letter;
    return parts;
}

Configuration ReadConfiguration()
{
    ConfigValues& config = ConfigValues::Instance();
    Configuration configuration{Split(config.ServerConfig("notice_domain"), '|'), config.ServerConfig("notice_path")};
    if (configuration.path.empty())
    {
        Console::Write(LogLevel::Error, fmt::format("Notice Config Error!! Domain Count:{0}, Path:{1}",
                                                    configuration.hosts.size(), configuration.path));
        // The empty host list tells Download to give up at once. It is cached like a good one, so
        // the configuration is not read again before Clear.
        configuration.hosts.clear();
    }
    return configuration;
}

Routine<> Download(Kind kind, std::string name, bool showBlock, NoticeDownload::Callback callback)
{
    if (!sConfiguration)
        sConfiguration = ReadConfiguration();
    // A copy, since the configuration may be cleared while the hosts are asked.
    const Configuration configuration = *sConfiguration;
    if (configuration.hosts.empty())
    {
        callback(std::nullopt);
        co_return;
    }

    if (showBlock)
        LoadingIndicator::Instance().OpenCmdLoading(2);
    std::optional<std::string> notice;
    for (const std::string& host : configuration.hosts)
    {
        const std::string address = fmt::format("{}/{}/{}", host, configuration.path, name);
        auto answer = kind == Kind::Text ? HttpHelper::GetString(address) : HttpHelper::GetBytes(address);
        notice = co_await answer;
        // An empty text is dropped so that the loop goes on to the next host; empty bytes are kept
        // and end it.
        if (kind == Kind::Text && notice && notice->empty())
            notice.reset();
        if (notice)
            break;
    }
    if (showBlock)
        LoadingIndicator::Instance().CloseCmdLoading();
    // Runs after the indicator is closed, and still holds nothing if every host failed.
    callback(std::move(notice));
}

} // namespace

void NoticeDownload::DownloadString(std::string name, bool showBlock, Callback callback)
{
    Routines::Start(Download(Kind::Text, std::move(name), showBlock, std::move(callback)));
}

void NoticeDownload::DownloadBytes(std::string name, bool showBlock, Callback callback)
{
    Routines::Start(Download(Kind::Bytes, std::move(name), showBlock, std::move(callback)));
}

void NoticeDownload::Clear()
{
    sConfiguration.reset();
}

} // namespace brigade
