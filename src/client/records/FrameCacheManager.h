#pragma once

#include <cstdio>
#include <memory>
#include <string>

namespace brigade
{

class BattleFrame;

/// Keeps the commands of every step that has run in a file, so that a battle that is started again first replays them.
/// After the server id and the battle handle come the steps, each with its length before it; numbers are big-endian.
/// Failures are logged, and the battle goes on without the cache.
class FrameCacheManager
{
public:
    /// Reads the old cache, then replaces it by an empty one.
    void BeginFrameCache();

    /// Feeds the command store with the cached steps, if they are this battle's, up to the first damaged one.
    static void ReadFrameCache();

    /// Appends a step and flushes it: the cache is for the run that does not end well.
    void CacheFrame(const BattleFrame& frame);

    /// Closes the file.
    void EndFrameCache() { mFile.reset(); }

    /// Where the file lies.
    static std::string Path();

private:
    void Append(const std::string& bytes);

    std::unique_ptr<std::FILE, int (*)(std::FILE*)> mFile{nullptr, std::fclose};
    std::string mBody;
    std::string mRecord;
};

} // namespace brigade
