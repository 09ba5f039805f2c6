// make_map LEGEND PLAN MAP MODEL: writes the map file of a stage's plan, and the model of its scene's root.

#include "plans/MapBuilder.h"
#include "plans/SceneBuilder.h"

#include "PB_MapStationData.pb.h"

#include <fstream>
#include <iostream>
#include <sstream>

int main(int count, char** arguments)
{
    if (count != 5)
    {
        std::cerr << "usage: make_map LEGEND PLAN MAP MODEL\n";
        return 2;
    }
    try
    {
        brigade::Plan plan;
        for (const char* path : {arguments[1], arguments[2]})
        {
            std::ostringstream text;
            if (!(text << std::ifstream(path).rdbuf()))
                throw std::runtime_error(std::string("cannot read ") + path);
            plan.Read(text.str());
        }
        std::ofstream map(arguments[3], std::ios::binary);
        if (!BuildMap(plan).SerializeToOstream(&map) || !map.flush())
            throw std::runtime_error(std::string("cannot write ") + arguments[3]);
        if (!(std::ofstream(arguments[4]) << BuildSceneRoot(plan) << std::flush))
            throw std::runtime_error(std::string("cannot write ") + arguments[4]);
    }
    catch (const std::exception& error)
    {
        std::cerr << arguments[2] << ": " << error.what() << '\n';
        return 1;
    }
}
