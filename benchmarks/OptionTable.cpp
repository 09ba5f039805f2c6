// OptionTable [NAME]: how robots get on with each option that no sample stage uses, or with those whose name has NAME
// in it.

#include "support/battle/StageOptions.h"

#include <fmt/core.h>

using namespace brigade;

int main(int count, char** arguments)
{
    int faults = 0;
    for (const StageOption& option : StageOptions::All())
    {
        if (count > 1 && option.name.find(arguments[1]) == std::string::npos)
            continue;
        const OptionPlay play = StageOptions::Play(option);
        faults += !play.fault.empty();
        fmt::print("{:3} dishes | {:3} s | {} | {}\n", play.dishes, play.longestPause / Seconds(1), option.name,
                   play.fault);
    }
    return faults > 0 ? 1 : 0;
}
