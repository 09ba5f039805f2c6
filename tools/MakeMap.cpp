// make_map MAP MODEL < PLAN: writes the map file of a stage's plan, and the model of its scene's root.

#include "plans/MapBuilder.h"
#include "plans/SceneBuilder.h"

#include "PB_MapStationData.pb.h"

#include <fstream>
#include <iostream>
#include <iterator>
#include <string>

int main(int count, char** arguments)
{
    if (count != 3)
    {
        std::cerr << "usage: make_map MAP MODEL < PLAN\n";
        return 2;
    }
    try
    {
        brigade::Plan plan;
        plan.Read(std::string(std::istreambuf_iterator(std::cin), {}));
        std::ofstream map(arguments[1], std::ios::binary);
        if (!BuildMap(plan).SerializeToOstream(&map) || !map.flush())
            throw std::runtime_error(std::string("cannot write ") + arguments[1]);
        if (!(std::ofstream(arguments[2]) << BuildSceneRoot(plan) << std::flush))
            throw std::runtime_error(std::string("cannot write ") + arguments[2]);
    }
    catch (const std::exception& error)
    {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
