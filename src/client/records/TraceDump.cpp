/*
 * Flattens the frame log into bytes and saves them to a file or uploads them compressed.
 * OnHashInconsistent is the automatic path: it reports the mismatch, asks UploadAllowed, uploads
 * under a name built from the room, and raises a count kept in the player preferences. Bytes
 * supplies the content for both destinations.
 */
#include "client/records/TraceDump.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/ports/BattleAnalytics.h"
#include "client/config/VersionManager.h"
#include "client/ports/TraceUpload.h"
#include "client/records/Bzip2.h"
#include "core/Debugger.h"
#include "framework/io/PlayerprefsConst.h"
#include "framework/io/PlayerprefsManager.h"
#include "framework/ports/ConfigValues.h"
#include "framework/resources/ResManager.h"
#include "platform/io/Files.h"

#include <concepts>
#include <ctime>
#include <fmt/chrono.h>

namespace brigade
{

namespace
{

// Lowest byte first, whatever the byte order of the machine: an int32_t of 258 becomes 02 01 00
// 00. Negative numbers are sign-extended by the cast, but just the bytes of the original type are
// written, so an int32_t of -1 gives four bytes FF.
template <std::integral Number>
void Put(std::string& bytes, Number value)
{
    for (size_t i = 0; i < sizeof value; ++i)
        bytes += static_cast<char>(static_cast<uint64_t>(value) >> (8 * i));
}

// The length in bytes goes first and no terminator follows: "ab" becomes 02 00 00 00 61 62.
void Put(std::string& bytes, const std::string& text)
{
    Put(bytes, static_cast<int32_t>(text.size()));
    bytes += text;
}

// The item count, then each item through the overload that fits its type; an empty list is four
// zero bytes.
template <class Item>
void Put(std::string& bytes, const std::vector<Item>& items)
{
    Put(bytes, static_cast<int32_t>(items.size()));
    for (const Item& item : items)
        Put(bytes, item);
}

// Runs before the upload is decided on, so a mismatch is reported even when its trace is refused.
void ReportDesync(int frame, const GameRoom& room)
{
    const AnalyticsParam params[] = {{"frame", frame}, {"server_id", room.ServerID}, {"stage_id", room.StageId}};
    BattleAnalytics::Instance().LogAppEvent("HASH_INCONSISTENT", params);
    BattleAnalytics::Instance().LogAppQdaEvent("hash_inconsistent", params);
}

/// Whether the server configuration wants another trace; a refusal is logged.
bool UploadAllowed(const GameRoom& room, int uploadsSoFar)
{
    ConfigValues& config = ConfigValues::Instance();
    if (config.ServerConfig("ftp_status") != "true")
    {
        Debugger::LogError("Hash Inconsistent FTPStatus {0}", "False");
        return false;
    }
    // Lets through the rooms whose id is a multiple of the filter: 10 accepts room 120 and refuses
    // 123, and 1 accepts every room. A filter below 1 refuses all of them, and testing it first
    // avoids a division by zero.
    if (const int filter = config.ServerConfigInt("ftp_battle_key_filter"); filter < 1 || room.RoomId % filter != 0)
    {
        Debugger::LogError("Hash Inconsistent Key Filter {0} {1}", room.RoomId, filter);
        return false;
    }
    if (const int most = config.ServerConfigInt("ftp_upload_max_times"); uploadsSoFar > most)
    {
        Debugger::LogError("Hash Inconsistent Times {0} {1}", uploadsSoFar, most);
        return false;
    }
    return true;
}

std::string UploadName(const GameRoom& room)
{
    // A room without an own player gets id 0 in the name.
    const uint64_t playerId = room.GetSelfPlayer() ? room.GetSelfPlayer()->playerId : 0;
    return fmt::format("{}_{}_{}_{}_{:%Y%m%d_%I%M%S}", room.ServerID, VersionManager::GetResVersion(), room.StageId,
                       playerId, fmt::localtime(std::time(nullptr)));
}

} // namespace

std::string TraceDump::Bytes()
{
    std::string bytes;
    for (const LogTrackFrame* record : EvolutionManager::AllFrameLog())
    {
        // The order of these fields is the format. Nothing in the bytes names or separates them,
        // so a reader has to take them in the same order.
        Put(bytes, record->frameIndex);
        Put(bytes, record->hash);
        Put(bytes, record->ids);
        Put(bytes, record->args);
        Put(bytes, record->luaLogs);
        Put(bytes, record->result);
    }
    return bytes;
}

void TraceDump::SaveEvolution(const std::string& uuid, FileMode mode)
{
    const std::string path = ResManager::persistentDataPath() + "/evo/" + uuid + ".bin";
    // An error line, so that it shows in every build.
    Debugger::LogError("Frame Evolution To Log {0}", path);

    // Create and a file that does not exist yet start from an empty string. If an existing file
    // cannot be read, the optional is empty and nothing is written, which spares the old records.
    const auto before = mode == FileMode::Append && Files::Exists(path) ? Files::Read(path) : std::string();
    if (before)
        Files::Write(path, *before + Bytes());
}

void TraceDump::SaveEvolutionToServer(const std::string& uuid)
{
    const std::string name = uuid + ".bin";
    Debugger::LogError("Frame Evolution To FTP {0}", name);
    // Nothing is uploaded when the compression fails.
    if (std::optional<std::string> packed = Bzip2::Compress(Bytes()))
        TraceUpload::Instance().UploadFTPFile(name, std::move(*packed));
}

std::string TraceDump::GetAllEvolutionKey()
{
    GameRoom& room = *GameRoom::Instance();
    // Stage 12, version 34 and players 5 and 6 give "12_34_5_6"; the ids follow the order of the
    // room's list.
    std::string key = fmt::format("{}_{}", room.StageId, VersionManager::GetResVersion());
    for (const auto& member : room.GetPlayer())
        key += fmt::format("_{}", member->playerId);
    return key;
}

void TraceDump::OnHashInconsistent(int frame)
{
    const GameRoom& room = *GameRoom::Instance();
    ReportDesync(frame, room);

    const int uploadsSoFar = PlayerprefsManager::GetInt(PlayerprefsConst::T_FTP_LOG_UPLOAD_COUNT, 0);
    if (!UploadAllowed(room, uploadsSoFar))
        return;
    SaveEvolutionToServer(UploadName(room));
    // Counts attempts, as no result comes back from the upload.
    PlayerprefsManager::SetInt(PlayerprefsConst::T_FTP_LOG_UPLOAD_COUNT, uploadsSoFar + 1);
}

} // namespace brigade
