/*
 * Hands tips and notices to the scripts through LuaManager. A server error is first turned into a
 * text from the error table, then shown as a tip like the others.
 */
#include "client/dialogs/Common.h"

#include "config/DataManager.h"
#include "frontend/lua/LuaManager.h"
#include "frontend/ui/LuaUtils.h"

#include "common.pb.h"

namespace brigade
{

void Common::OpenTip(std::string_view text, bool key)
{
    LuaManager::Instance()->OpenTip(text, key);
}

void Common::OpenTipOkLoading(std::string_view key, std::string_view btnKey, std::function<void()> callBack)
{
    LuaManager::Instance()->OpenTipOkLoading(key, btnKey, std::move(callBack));
}

void Common::OpenServerError(uint32_t errorCode)
{
    LuaUtils::CloseCmdLoading();
    DataManager& tables = *DataManager::Instance();
    // The table's text is itself a key. An unlisted code, say 77, is shown as plain text that ends
    // in the number.
    if (const int key = static_cast<int>(errorCode); tables.Has<RES::PB_ErrorCode>(key))
        OpenTipWithError(tables.Get<RES::PB_ErrorCode>(key)->text(), true);
    else
        OpenTipWithError("unknow error  " + std::to_string(errorCode), false);
}

} // namespace brigade
