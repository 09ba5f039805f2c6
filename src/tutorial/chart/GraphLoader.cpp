/*
 * Keeps the parsed charts by name and hands out their steps: a caller takes the start, then asks
 * for further steps by id. The chart must be loaded first, or both lookups log an error and return
 * null.
 */
#include "tutorial/chart/GraphLoader.h"

#include "core/Debugger.h"
#include "tutorial/chart/ChartError.h"
#include "tutorial/chart/GraphmlParser.h"

namespace brigade
{

bool GraphLoader::LoadFile(const std::string& name, std::string_view text)
{
    try
    {
        pugi::xml_document document;
        // A taken name keeps its earlier chart. The text is parsed before the name is checked, so
        // a broken text is reported as such even then.
        if (!mFiles.try_emplace(name, name, GraphmlParser::LoadGraph(document, text)).second)
            throw ChartError("it is loaded already");
        return true;
    }
    catch (const ChartError& error)
    {
        Debugger::LogError("The chart {0} is refused: {1}", name, error.what());
        return false;
    }
}

const GraphStepBase* GraphLoader::GetStart(const std::string& name) const
{
    if (const auto file = mFiles.find(name); file != mFiles.end())
        return file->second.GetStart();
    Debugger::LogError("The chart {0} is not loaded", name);
    return nullptr;
}

const GraphStepBase* GraphLoader::GetNext(const std::string& name, const std::string& id) const
{
    if (const auto file = mFiles.find(name); file != mFiles.end())
        return file->second.GetStep(id);
    Debugger::LogError("Not Find Next For Step: {0}", id);
    return nullptr;
}

} // namespace brigade
