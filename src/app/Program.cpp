#include "app/GameLoop.h"
#include "client/config/Config.h"
#include "core/Debugger.h"
#include "screen/Screen.h"
#include "sdk/ports/MessageBox.h"

#include <SDL_messagebox.h>

#include <cstdio>
#include <cstdlib>
#include <span>

namespace brigade
{

namespace
{

class SdlMessageBox : public MessageBox
{
    void Show(const std::string& title, const std::string& message) override
    {
        MessageBox::Show(title, message);
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), message.c_str(), nullptr);
    }
};

/// A player's terminal gets only the errors; with "gm" it gets every line while debug logging is on.
void FilterLog()
{
    Console::SetSink(
        [isDeveloper = Config::Get("gm") == "true"](LogLevel level, std::string_view line)
        {
            if (level == LogLevel::Error || (isDeveloper && Debugger::isDebugLog))
                std::fputs(fmt::format("{}\n", line).c_str(), level == LogLevel::Info ? stdout : stderr);
        });
}

int Run()
{
    FilterLog();
    const auto screen = Screen::Open();
    if (!screen)
    {
        // Whoever starts the game from a folder sees no terminal.
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, Window::Options().title.c_str(),
                                 "There is no usable OpenGL ES 3.0.", nullptr);
        return Screen::NoGraphicsExitCode;
    }
    if (Window::IsOffscreen())
    {
        Console::Write(LogLevel::Error, "There is no display to play on: run the game in a desktop session.");
        return Screen::NoGraphicsExitCode;
    }
    SdlMessageBox messageBox;
    const ScopedPlug<MessageBox> plug(messageBox);
    return GameLoop::Run(*screen);
}

} // namespace

} // namespace brigade

/// Each word is a KEY=VALUE of the local configuration, for this run.
int main(int count, char** words)
{
    // How long a name server may take. Some routers never answer for IPv6 addresses: each look-up then takes three
    // times as long, and with the usual 5 seconds its request would end first.
    setenv("RES_OPTIONS", "timeout:2", false);

    try
    {
        for (const std::string word : std::span(words, count).subspan(1))
        {
            const size_t end = word.find('=');
            if (end == std::string::npos)
            {
                std::fputs("usage: ./brigade [KEY=VALUE]..., as in ./brigade gateway=192.168.0.5 nickname=Ann\n",
                           stderr);
                return 2;
            }
            brigade::Config::overrides[word.substr(0, end)] = word.substr(end + 1);
        }
        return brigade::Run();
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
