// make_sounds TEXT FOLDER: writes a WAV file for each sound of a text.

#include "sounds/Synthesiser.h"

#include <fstream>
#include <iostream>
#include <sstream>

int main(int count, char** arguments)
{
    if (count != 3)
    {
        std::cerr << "usage: make_sounds TEXT FOLDER\n";
        return 2;
    }
    try
    {
        std::ostringstream text;
        if (!(text << std::ifstream(arguments[1]).rdbuf()))
            throw std::runtime_error("cannot read it");
        for (const brigade::Sound& sound : brigade::Sound::ReadAll(text.str()))
        {
            const std::string path = std::string(arguments[2]) + "/" + sound.name + ".wav";
            if (!(std::ofstream(path, std::ios::binary) << brigade::EncodeWav(Synthesise(sound)) << std::flush))
                throw std::runtime_error("cannot write " + path);
        }
    }
    catch (const std::exception& error)
    {
        std::cerr << arguments[1] << ": " << error.what() << '\n';
        return 1;
    }
}
