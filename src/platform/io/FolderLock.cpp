#include "platform/io/FolderLock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

namespace brigade
{

FolderLock::FolderLock(const std::string& folder) : mFolder(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC))
{
    if (mFolder >= 0)
        flock(mFolder, LOCK_EX);
}

FolderLock::~FolderLock()
{
    // Closing it unlocks it.
    if (mFolder >= 0)
        close(mFolder);
}

} // namespace brigade
