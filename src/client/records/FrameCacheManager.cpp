/*
 * Logs the steps of a running battle to disk and feeds them back into the command store when the
 * same battle starts again. BeginFrameCache reads the old file before it truncates it, as both use
 * one path. From then on CacheFrame encodes a step, puts its length in front and hands it to
 * Append. A failed write closes the file, and an absent file turns CacheFrame into a no-op until
 * the next BeginFrameCache.
 */
#include "client/records/FrameCacheManager.h"

#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "core/Debugger.h"
#include "framework/resources/ResManager.h"
#include "platform/io/Files.h"
#include "protocol/BattleCodec.h"

#include <cerrno>
#include <cstring>
#include <optional>

namespace brigade
{

namespace
{

constexpr size_t LengthSize = 4;

// Highest byte first: 0x01020304 is appended as 01 02 03 04. The shift must be signed, as the loop
// ends when it drops to -8.
void AppendBigEndian(std::string& bytes, uint32_t value)
{
    for (int shift = 24; shift >= 0; shift -= 8)
        bytes += static_cast<char>(value >> shift);
}

// Eight bytes that tie a file to one battle; ReadFrameCache ignores a file that does not start
// with them.
std::string CacheHeader()
{
    std::string header;
    AppendBigEndian(header, GameRoom::Instance()->ServerID);
    AppendBigEndian(header, GameRoom::Instance()->BattleHandle);
    return header;
}

/// Cuts the body of the first record off; nothing when the bytes end inside it.
std::optional<std::string_view> TakeRecord(std::string_view& bytes)
{
    if (bytes.size() < LengthSize)
        return std::nullopt;
    size_t length = 0;
    // Unsigned bytes keep values from 0x80 up from being sign-extended; 00 00 01 02 gives 258.
    for (const unsigned char byte : bytes.substr(0, LengthSize))
        length = length << 8 | byte;
    // The subtraction cannot wrap, because at least LengthSize bytes are there.
    if (length > bytes.size() - LengthSize)
        return std::nullopt;

    const std::string_view body = bytes.substr(LengthSize, length);
    bytes.remove_prefix(LengthSize + length);
    return body;
}

} // namespace

void FrameCacheManager::BeginFrameCache()
{
    EndFrameCache();
    ReadFrameCache();

    // "wb" empties the file, so the reading has to be over by now.
    mFile.reset(std::fopen(Path().c_str(), "wb"));
    if (mFile)
        Append(CacheHeader());
    else
        Debugger::LogError("Cannot create {0}: {1}", Path(), std::strerror(errno));
}

void FrameCacheManager::ReadFrameCache()
{
    const std::string header = CacheHeader();
    const std::optional<std::string> file = Files::Exists(Path()) ? Files::Read(Path()) : std::nullopt;
    if (!file || !file->starts_with(header))
        return;

    LockStepActionManager& store = *LockStepActionManager::Instance();
    const auto chefCount = static_cast<int>(MoveableManager::Instance()->GetAllPlayers().size());
    BattleFrame frame;
    BattleFrame empty;
    int lastStep = 0;
    for (std::string_view rest = std::string_view(*file).substr(header.size()); !rest.empty(); lastStep = frame.step)
    {
        const std::optional<std::string_view> body = TakeRecord(rest);
        const bool decoded = body && BattleCodec::DecodeFrame(*body, chefCount, frame);
        // Steps must rise strictly from 1, so a repeated or earlier step counts as damage; what
        // was fed before it stays in the store.
        if (!decoded || frame.step <= lastStep || frame.step > LockStepActionManager::MaxStep)
        {
            Debugger::LogError("The frame cache is damaged after step {0}", lastStep);
            return;
        }

        // Steps without commands were not written.
        for (empty.step = store.StepCountServer() + 1; empty.step < frame.step; ++empty.step)
            store.AddLockStepAction(empty);
        // With StepCountServer at 3 and a record of step 6, the loop above has just added the
        // empty steps 4 and 5.
        store.AddLockStepAction(frame);
    }
}

void FrameCacheManager::CacheFrame(const BattleFrame& frame)
{
    if (!mFile)
        return;
    BattleCodec::EncodeFrame(frame, mBody);
    if (mBody.empty())
        return;

    mRecord.clear();
    AppendBigEndian(mRecord, static_cast<uint32_t>(mBody.size()));
    mRecord += mBody;
    Append(mRecord);
}

std::string FrameCacheManager::Path()
{
    return ResManager::persistentDataPath() + "/frame_local.bin";
}

void FrameCacheManager::Append(const std::string& bytes)
{
    // The flush hands each record to the system, so that it outlives a crash of the process.
    if (std::fwrite(bytes.data(), 1, bytes.size(), mFile.get()) == bytes.size() && std::fflush(mFile.get()) == 0)
        return;
    // A later record behind a lost one would replay another battle than was played.
    Debugger::LogError("Cannot write {0}: {1}", Path(), std::strerror(errno));
    // Without a file CacheFrame writes nothing more, so a torn record can only be the last one.
    EndFrameCache();
}

} // namespace brigade
