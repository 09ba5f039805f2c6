/*
 * Packs an asset folder into bundles and then writes the published lists for the bundle folder.
 */
#include "frontend/hotupdate/PublishedLists.h"
#include "platform/assets/BundlePacker.h"

#include <cstdio>
#include <exception>

int main(int count, char** arguments)
{
    if (count != 3)
    {
        std::fprintf(stderr, "usage: %s ASSET_FOLDER BUNDLE_FOLDER\n", arguments[0]);
        return 2;
    }
    try
    {
        brigade::BundlePacker::Pack(arguments[1], arguments[2]);
        // Comes second, because it works on the folder that Pack() has just filled.
        brigade::PublishedLists::Write(arguments[2]);
        return 0;
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
