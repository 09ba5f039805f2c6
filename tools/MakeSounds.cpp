// make_sounds FOLDER < TEXT: writes a WAV file for each sound of a text.

#include "sounds/Synthesiser.h"

#include <fstream>
#include <iostream>
#include <iterator>
#include <string>

int main(int count, char** arguments)
{
    if (count != 2)
    {
        std::cerr << "usage: make_sounds FOLDER < TEXT\n";
        return 2;
    }
    try
    {
        const std::string text(std::istreambuf_iterator(std::cin), {});
        for (const brigade::Sound& sound : brigade::Sound::ReadAll(text))
        {
            // The sound's name becomes the file name as it is, so a later sound of the same name
            // replaces the earlier file.
            const std::string path = std::string(arguments[1]) + "/" + sound.name + ".wav";
            // Flushing inside the condition makes a failed write show here; the destructor of the
            // temporary stream would swallow it.
            if (!(std::ofstream(path, std::ios::binary) << brigade::EncodeWav(Synthesise(sound)) << std::flush))
                throw std::runtime_error("cannot write " + path);
        }
    }
    catch (const std::exception& error)
    {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
