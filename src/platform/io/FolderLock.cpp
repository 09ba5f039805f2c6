/*
 * Takes an exclusive flock on a folder, or shares the one that this thread already holds for it;
 * the last FolderLock to go releases it.
 */
#include "platform/io/FolderLock.h"

#include <cerrno>
#include <fcntl.h>
#include <map>
#include <sys/file.h>
#include <unistd.h>

namespace brigade
{

FolderLock::FolderLock(const std::string& folder)
{
    // A second descriptor of the same folder would wait for the first, even within one thread,
    // forever. Weak pointers find the first without keeping it locked.
    thread_local std::map<std::string, std::weak_ptr<const int>> held;
    mDescriptor = held[folder].lock();
    if (mDescriptor)
        return;
    const int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0)
        return;
    // A signal ends the wait.
    while (flock(descriptor, LOCK_EX) != 0 && errno == EINTR)
        continue;

    // Closing it unlocks it.
    const auto release = [](const int* opened)
    {
        close(*opened);
        delete opened;
    };
    held[folder] = mDescriptor = {new int(descriptor), release};
}

} // namespace brigade
