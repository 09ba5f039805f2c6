/*
 * Connects the battle's file requests to the preferences, the trace dump, the observer recording
 * and the resource manager. The only state is the frame cache, which the header serves directly.
 */
#include "client/records/DeviceBattleFiles.h"

#include "client/records/ObserverRecording.h"
#include "client/records/TraceDump.h"
#include "framework/io/PlayerprefsConst.h"
#include "framework/io/PlayerprefsManager.h"
#include "framework/resources/ResManager.h"

namespace brigade
{

bool DeviceBattleFiles::WantsFullTrace()
{
    // Without a stored switch the answer is no.
    return PlayerprefsManager::GetBool(PlayerprefsConst::T_KEY_OPEN_ALL_LOG, false);
}

void DeviceBattleFiles::SaveFullTrace()
{
    TraceDump::SaveEvolution(TraceDump::GetAllEvolutionKey(), TraceDump::FileMode::Create);
}

void DeviceBattleFiles::RecordObserverBin()
{
    ObserverRecording::Instance()->RecordObserverBin();
}

std::string DeviceBattleFiles::DataFolder()
{
    return ResManager::persistentDataPath();
}

} // namespace brigade
