/*
 * Turns the words of a command line into calls on one RunningApp: the options in front become
 * AppOptions, and the words after them are obeyed in order. Error lines of the application come
 * back through a callback that counts them in a local variable of Drive. Bad words and failed
 * commands travel as exceptions up to main, which prints the message and ends with 2, so the
 * commands after a failed one do not run. Logged errors stop nothing, but make the result 1.
 */
#include "support/app/KeyboardChef.h"
#include "support/app/RunningApp.h"

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <sstream>
#include <stdexcept>

namespace brigade
{

namespace
{

constexpr const char* Usage = R"(usage: drive [OPTION...] COMMAND...
Runs the sample game without a display, as fast as it can. Prints every error line, and ends with 1 after any.
  --size WxH   --data FOLDER   --local KEY=VALUE   --server KEY=VALUE   --log   --real-time
Each command is one word of the shell:
  login | lobby | 'battle STAGE'    go there from anywhere
  'state NAME'                      wait until a state such as GameMain has loaded
  'wait SECONDS'
  'click NAME'                      a control, perhaps after some ancestors: Play, Settings/Close
  'tap X Y' | 'drag X Y X Y'        in pixels from the lower left corner
  'key KEY' | 'hold KEY SECONDS'    a letter, a digit, Return, Escape, Space, Tab, Left, Right, Up, Down
  'use STATION'                     walks there and takes, puts down or chops; by its key in the plan, as t1
  'lua CHUNK'                       prints what it returns
  ui                                prints the UI elements that show
  'shot FILE.png'
)";

// The table goes first, as it holds the names that no sum below reaches. Among them is "0":
// counted from Digit1, it would land one before that key.
Key KeyNamed(const std::string& name)
{
    static const std::map<std::string, Key> Named = {
        {"Return", Key::Return},    {"Escape", Key::Escape}, {"Space", Key::Space},
        {"Tab", Key::Tab},          {"0", Key::Digit0},      {"Left", Key::LeftArrow},
        {"Right", Key::RightArrow}, {"Up", Key::UpArrow},    {"Down", Key::DownArrow}};
    if (const auto found = Named.find(name); found != Named.end())
        return found->second;
    // Either case will do: "d" becomes D, three past A. This counts on the letters of Key standing
    // in a row.
    if (name.size() == 1 && std::isalpha(name[0]))
        return Key{static_cast<int>(Key::A) + std::toupper(name[0]) - 'A'};
    if (name.size() == 1 && std::isdigit(name[0]))
        return Key{static_cast<int>(Key::Digit1) + name[0] - '1'};
    throw std::invalid_argument("there is no key " + name);
}

// Reads the next word as a T, past any blanks. A word that is absent or does not parse, as in
// "wait soon", ends in the usage text.
template <class T>
T Read(std::istream& words)
{
    T value{};
    if (!(words >> value))
        throw std::invalid_argument(Usage);
    return value;
}

Vector2 ReadPoint(std::istream& words)
{
    // Braces evaluate from left to right, so X is read before Y. The arguments of a plain function
    // call have no such order.
    return {Read<float>(words), Read<float>(words)};
}

void Obey(RunningApp& app, const std::string& command)
{
    std::istringstream words(command);
    const auto verb = Read<std::string>(words);
    // All after the verb and one blank, with its own blanks kept, as a Lua chunk needs. For "click
    // Play" that is from index 6 on. A bare "ui" has the length 2, and the minimum keeps substr
    // from starting at 3, where it would throw.
    const std::string rest = command.substr(std::min(verb.size() + 1, command.size()));
    if (verb == "login")
        app.WaitForState("GameLogin");
    else if (verb == "lobby")
        app.EnterLobby();
    else if (verb == "battle")
        app.EnterBattle(Read<int>(words));
    else if (verb == "state")
        app.WaitForState(rest, 600);
    else if (verb == "wait")
        app.Run(Read<double>(words));
    else if (verb == "click")
        app.Click(rest);
    else if (verb == "tap")
        app.Click(ReadPoint(words));
    else if (verb == "drag")
    {
        // Read in a statement of its own, since two reads among the arguments of one call could
        // come in either order and swap the ends.
        const Vector2 from = ReadPoint(words);
        app.Drag(from, ReadPoint(words));
    }
    else if (verb == "key")
        app.Press(KeyNamed(rest));
    else if (verb == "hold")
    {
        const Key key = KeyNamed(Read<std::string>(words));
        app.Hold(key);
        // Hold has already run a frame with the key down, so the key is down for one frame more
        // than these seconds.
        app.Run(Read<double>(words));
        app.Release(key);
    }
    else if (verb == "use")
    {
        if (!KeyboardChef(app).Use(rest))
            throw std::runtime_error("nothing has happened at " + rest);
    }
    else if (verb == "lua")
        fmt::print("{}\n", RunningApp::Lua(rest));
    else if (verb == "ui")
        fmt::print("{}", RunningApp::DescribeUi());
    else if (verb == "shot")
        app.Draw(rest);
    else
        throw std::invalid_argument(Usage);
}

/// Takes the options from the front of the words.
AppOptions TakeOptions(std::vector<std::string>& words)
{
    // Removes the first word and returns it. An option that lacks its value at the end of the line
    // throws here.
    const auto take = [&]
    {
        if (words.empty())
            throw std::invalid_argument(Usage);
        std::string word = words.front();
        words.erase(words.begin());
        return word;
    };

    AppOptions options;
    // An empty list enters the loop as well, so that take throws the usage: a line without a
    // command is a mistake and starts no game.
    while (words.empty() || words.front().starts_with("--"))
    {
        const std::string option = take();
        if (option == "--log")
            options.printsLog = true;
        else if (option == "--real-time")
            options.isRealTime = true;
        else if (option == "--data")
            options.dataFolder = take();
        else if (option == "--local" || option == "--server")
        {
            const std::string pair = take();
            // The first sign splits the pair, so a value may contain others: "a=b=c" sets a to
            // "b=c".
            const std::size_t equals = pair.find('=');
            (option == "--local" ? options.localConfig : options.serverConfig)[pair.substr(0, equals)] =
                pair.substr(equals + 1);
        }
        else if (option != "--size" || std::sscanf(take().c_str(), "%dx%d", &options.width, &options.height) != 2)
            throw std::invalid_argument(Usage);
    }
    return options;
}

int Drive(std::vector<std::string> words)
{
    AppOptions options = TakeOptions(words);
    // One that comes every frame would bury the others.
    constexpr int MostErrorsShown = 40;
    int errors = 0;
    options.onError = [&](const std::string& line)
    {
        if (++errors <= MostErrorsShown)
            fmt::print("error: {}\n", line);
    };
    {
        // Lives in a block of its own, because its destructor may still hand errors to the
        // callback, and these must be counted before the result is formed.
        RunningApp app(options);
        for (const std::string& command : words)
            Obey(app, command);
    }
    // Errors beyond those shown count too. The result stays at 1 however many there were, since an
    // exit status keeps just the low eight bits and 256 would look like success.
    return errors > 0;
}

} // namespace

} // namespace brigade

int main(int count, char** words)
{
    try
    {
        return brigade::Drive({words + 1, words + count});
    }
    catch (const std::exception& error)
    {
        // A mistake in the words arrives here too, with the usage as its message.
        std::puts(error.what());
        return 2;
    }
}
