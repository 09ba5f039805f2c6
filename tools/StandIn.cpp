// The stand-in server as a program, for clients that are started by hand.

#include "support/standin/StandInServer.h"

#include <charconv>
#include <cstdio>
#include <fmt/format.h>
#include <map>
#include <optional>
#include <thread>

using namespace brigade;

namespace
{

constexpr const char* Usage = R"(usage: serve [OPTION NUMBER]...
  --port 7757      of TCP and UDP, on every interface
  --wait 10        seconds after which robots take a match's empty seats
  --round-trip 0   milliseconds added to each round trip
  --jitter 0       milliseconds by which a round trip varies
  --loss 0         percent of the packets that are lost, each way
  --duplicates 0   percent of the datagrams that arrive twice
  --reorders 0     percent of the datagrams that are overtaken
)";

// Reads the words as pairs of name and number; nothing comes back for an unknown name, a name
// without a number or a number that is out of range. An option that is given twice keeps its last
// number, since each pair overwrites the map's entry.
std::optional<StandInServer::Settings> ReadOptions(std::span<char*> words)
{
    // The map holds the defaults and also the list of known names: find() adds nothing, so a name
    // that is missing here is refused.
    std::map<std::string_view, int> options{{"--port", 7757}, {"--wait", 10},      {"--round-trip", 0}, {"--jitter", 0},
                                            {"--loss", 0},    {"--duplicates", 0}, {"--reorders", 0}};
    for (; !words.empty(); words = words.subspan(2))
    {
        const auto option = options.find(words[0]);
        if (option == options.end() || words.size() < 2)
            return std::nullopt;
        const std::string_view number = words[1];
        // The number is written straight over the default. Parsing has to reach the end of the
        // word, or "10ms" would pass as 10.
        const auto [end, error] = std::from_chars(number.begin(), number.end(), option->second);
        if (error != std::errc() || end != number.end() || option->second < 0 || option->second > 65535)
            return std::nullopt;
    }

    StandInServer::Settings settings;
    settings.robotSeconds = options["--wait"];
    settings.wire.address = "0.0.0.0";
    settings.wire.port = options["--port"];
    // Percentages become fractions here: --loss 5 is stored as 0.05.
    settings.wire.faults = {.roundTripMs = options["--round-trip"],
                            .jitterMs = options["--jitter"],
                            .loss = options["--loss"] / 100.0,
                            .duplicates = options["--duplicates"] / 100.0,
                            .reorders = options["--reorders"] / 100.0};
    return settings;
}

void PrintLine(const std::string& line)
{
    std::puts(line.c_str());
    // Output to a pipe or a file is held back in a buffer, and the endless loop in main would not
    // empty it soon; flushing shows each line at once.
    std::fflush(stdout);
}

} // namespace

int main(int argc, char** argv)
try
{
    const auto settings = ReadOptions({argv + 1, argv + argc});
    if (!settings)
    {
        std::fputs(Usage, stderr);
        return 2;
    }

    StandInServer server(*settings);
    server.OnNews = PrintLine;
    PrintLine(fmt::format("Listening on port {0}. Players start: ./play --server THIS_HOST:{0} NAME", server.Port()));
    // Only an exception leaves this loop, and the handler below turns it into exit code 1.
    for (;;)
    {
        server.Update();
        // The pause keeps the loop from occupying a whole processor core, at the price of at least
        // 2 ms between updates.
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
}
catch (const std::exception& failure)
{
    fmt::print(stderr, "serve: {}\n", failure.what());
    return 1;
}
