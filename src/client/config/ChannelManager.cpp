/*
 * Turns the configured channel text into channelId and looks up the matching table row on demand.
 * Init has to run before GetPB. The first row found is kept in mRow, so later calls no longer ask
 * the tables.
 */
#include "client/config/ChannelManager.h"

#include "client/config/Config.h"
#include "client/config/IniValues.h"
#include "client/config/SplashLogHelper.h"
#include "config/DataManager.h"
#include "core/Debugger.h"

#include <stdexcept>

#include "common.pb.h"

namespace brigade
{

void ChannelManager::Init()
{
    const std::string text = Config::Get("channel");
    if (const std::optional<int> id = IniValues::PlainInt(text))
    {
        channelId = *id;
        SplashLogHelper::Log(LOG_POINT::ChannelInit);
    }
    else
    {
        SplashLogHelper::Log(LOG_POINT::ChannelInitError);
        Console::Write(LogLevel::Error, "The channel is no number: '" + text + "'");
    }
    IsInit = true;
    Debugger::Log("channelId:{0}", channelId);
}

const RES::PB_Channel* ChannelManager::GetPB()
{
    if (!IsInit)
        return nullptr;
    DataManager& tables = *DataManager::Instance();
    // A missing row leaves mRow empty, so the next call looks it up again.
    if (const auto* const row = mRow ? nullptr : tables.Get<RES::PB_Channel>(channelId))
        mRow = {tables.OwnerOf(*row), row};
    return mRow.get();
}

void ChannelManager::Clear()
{
    throw std::logic_error("ChannelManager::Clear is not implemented");
}

} // namespace brigade
