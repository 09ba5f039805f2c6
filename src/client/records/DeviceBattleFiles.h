#pragma once

#include "battle/ports/BattleFiles.h"
#include "client/records/FrameCacheManager.h"

namespace brigade
{

/// The real side of the battle's files: they lie in the device's writable folder.
class DeviceBattleFiles : public BattleFiles
{
public:
    void BeginFrameCache() override { mFrameCache.BeginFrameCache(); }
    void CacheFrame(const BattleFrame& frame) override { mFrameCache.CacheFrame(frame); }
    void EndFrameCache() override { mFrameCache.EndFrameCache(); }
    bool WantsFullTrace() override;
    void SaveFullTrace() override;
    void RecordObserverBin() override;
    std::string DataFolder() override;

private:
    FrameCacheManager mFrameCache;
};

} // namespace brigade
