/*
 * Reads the file that a resource table row names; Has screens the id first, since Get would log
 * its absence.
 */
#include "config/ConfigSource.h"

#include "config/DataManager.h"

#include "common.pb.h"

namespace brigade
{

std::shared_ptr<const std::string> ConfigSource::ReadResource(int id)
{
    DataManager& tables = *DataManager::Instance();
    if (!IsPlugged() || !tables.Has<RES::PB_Res>(id))
        return nullptr;
    return Instance().Read(tables.Get<RES::PB_Res>(id)->high_path());
}

} // namespace brigade
