#pragma once

#include <memory>
#include <string>

namespace brigade
{

/// While it lives, other processes and threads wait for their locks of the same folder; those of its own thread nest. A
/// folder that cannot be opened has nothing to guard and is not locked.
class FolderLock
{
public:
    explicit FolderLock(const std::string& folder);

private:
    std::shared_ptr<const int> mDescriptor; ///< shared by the nested locks
};

} // namespace brigade
