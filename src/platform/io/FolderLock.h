#pragma once

#include <string>

namespace brigade
{

/// While it lives, other locks of the same folder wait, in every process. A folder that cannot be opened has nothing to
/// guard and is not locked.
class FolderLock
{
public:
    explicit FolderLock(const std::string& folder);
    ~FolderLock();

    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;

private:
    int mFolder;
};

} // namespace brigade
