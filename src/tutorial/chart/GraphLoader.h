#pragma once

#include "tutorial/chart/GFile.h"

namespace brigade
{

/// The loaded charts by name. Their steps stay where they are for as long as this lives.
class GraphLoader
{
public:
    /// False, with an error line, when the chart cannot be read or its name is taken.
    bool LoadFile(const std::string& name, std::string_view text);

    /// Each is null, with a line in the log, when there is no such chart or step.
    const GraphStepBase* GetStart(const std::string& name) const;
    const GraphStepBase* GetNext(const std::string& name, const std::string& id) const;

private:
    std::map<std::string, GFile> mFiles;
};

} // namespace brigade
