/*
 * Lets robots play a sample stage without a visible window and saves the last picture as a PNG
 * file. ShowStage reads the arguments, opens the screen, and only then builds the battle, plays it
 * for the given time and captures what the screen shows. Bad arguments travel as exceptions: main
 * prints their text to stderr and returns 2, while a picture that can't be written gives 1.
 */
#include "battle/engine/room/GameRoom.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "platform/io/Files.h"
#include "screen/Screen.h"
#include "support/battle/ShownBattle.h"

#include "chef.pb.h"

#include <cstdio>
#include <filesystem>
#include <string>
#include <vector>

namespace brigade
{
namespace
{

constexpr const char* Usage = R"(usage: show_stage STAGE FILE.png [SECONDS [SEAT [WxH]]]
Lets robots play a sample stage (1001 to 1007) for so many seconds, 40 by default, and draws what the seat's player sees.
)";

/// Gives each seat the look of another chef.
void VaryChefs()
{
    constexpr int Skins[] = {3, 2, 4, 1};
    std::size_t seat = 0;
    for (const auto& member : GameRoom::Instance()->GetPlayer())
    {
        // The modulus starts over after four members, so a fifth would get skin 3 again. Each
        // member gets a copy of its own, apart from the record that DataManager keeps.
        const auto& skin = *DataManager::Instance()->Get<RES::PB_HeroSkinProp>(Skins[seat++ % std::size(Skins)]);
        member->HeroDisplay = std::make_shared<RES::PB_HeroSkinProp>(skin);
    }
}

int ShowStage(const std::vector<std::string>& words)
{
    Window::Options window;
    window.isOffscreen = true;
    // The size is parsed only if it is given, and both numbers must be read: "800" alone brings up
    // the usage text.
    if (words.size() < 2 ||
        (words.size() > 4 && std::sscanf(words[4].c_str(), "%dx%d", &window.width, &window.height) != 2))
        throw std::invalid_argument(Usage);
    RoomSetup setup = ShownBattle::ByRobots(std::stoi(words[0]));
    const int steps = Seconds(words.size() > 2 ? std::stod(words[2]) : 40);
    setup.ownSeat = words.size() > 3 ? std::stoi(words[3]) : 0;

    setup.beforeInit = VaryChefs;

    const auto screen = Screen::Open(window);
    if (!screen)
        return Screen::NoGraphicsExitCode;
    screen->FixQualityLevel(0);

    Debugger::isDebugLog = false;
    SampleGame game;
    ShownBattle battle(game, setup);
    battle.Play(steps);
    return Files::Write(std::filesystem::absolute(words[1]), screen->Capture().EncodeToPng()) ? 0 : 1;
}

} // namespace
} // namespace brigade

int main(int count, char** words)
{
    try
    {
        return brigade::ShowStage({words + 1, words + count});
    }
    catch (const std::exception& error)
    {
        std::fputs(error.what(), stderr);
        return 2;
    }
}
