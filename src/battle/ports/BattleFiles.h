#pragma once

#include "core/Port.h"

#include <string>

namespace brigade
{

class BattleFrame;

/// The files that a battle leaves on the device, and the setting that asks for one.
class BattleFiles : public Port<BattleFiles>
{
public:
    /// Feeds the command store with what an earlier run of this battle cached, and starts a new cache.
    virtual void BeginFrameCache() {}

    /// Appends the commands of a step that has run.
    virtual void CacheFrame(const BattleFrame& /*frame*/) {}

    /// Closes the cache.
    virtual void EndFrameCache() {}

    /// Whether the device's settings ask for the full trace.
    virtual bool WantsFullTrace() { return false; }

    /// Writes the trace's records to the file of this battle.
    virtual void SaveFullTrace() {}

    /// Writes what was recorded of an observed battle, if anything was to be.
    virtual void RecordObserverBin() {}

    /// The device's writable folder, for developers' reports.
    virtual std::string DataFolder() { return "."; }
};

} // namespace brigade
