/*
 * Stores each private chat as one file in a single folder and finds an account's files again by
 * their names. ChatPath builds the name for saving and removing; reading goes the other way,
 * listing the folder with ChatFiles and keeping the names that CheckFileBelongToUid accepts.
 */
#include "client/chat/ChatLocalDataManager.h"

#include "core/Debugger.h"
#include "framework/resources/ResManager.h"
#include "platform/io/Files.h"

#include <algorithm>
#include <filesystem>
#include <vector>

namespace brigade
{

namespace
{

namespace fs = std::filesystem;

std::string ChatFolder()
{
    return ResManager::persistentDataPath() + "/chat_local_data";
}

std::optional<std::string> ChatPath(const std::string& uid, const std::string& privateUid)
{
    // The ids come from the server. An "&" would give the file to another account.
    using namespace std::string_view_literals;
    // The sv suffix keeps the embedded null in the search set; a plain literal would end before
    // it. Ids 12 and 34 give "12&34_chat.dat".
    if ((uid + privateUid).find_first_of("/\\&\0"sv) == std::string::npos)
        return ChatFolder() + "/" + uid + "&" + privateUid + "_chat.dat";
    Debugger::LogError("Refused the chat file of '{0}' and '{1}'", uid, privateUid);
    return std::nullopt;
}

std::vector<fs::path> ChatFiles()
{
    std::vector<fs::path> files;
    std::error_code error, ignored;
    // A missing folder sets the error and gives an empty list. Callers get a finished list, so
    // they may delete files while they walk it.
    for (fs::directory_iterator entry(ChatFolder(), error), end; !error && entry != end; entry.increment(error))
        if (entry->is_regular_file(ignored))
            files.push_back(entry->path());
    std::ranges::sort(files);
    return files;
}

void RemoveChatFile(const fs::path& path)
{
    std::error_code error;
    // Deleting a file that does not exist sets no error, so it is not logged.
    fs::remove(path, error);
    if (error)
        Debugger::LogError("Cannot delete {0}: {1}", path.string(), error.message());
}

// The parameters are values because the routine outlives its caller's arguments.
Routine<> ReadChatsOf(std::string uid, std::function<void(std::string_view)> callback)
{
    for (const fs::path& file : ChatFiles())
    {
        // A save that was interrupted leaves its half-written file beside the whole one.
        if (file.extension() == ".new" || !ChatLocalDataManager::CheckFileBelongToUid(file.filename().string(), uid))
            continue;
        // The view given to the callback ends with this round, so a receiver that keeps the bytes
        // must copy them.
        const auto bytes = co_await ChatLocalDataManager::ReadPrivateChatLocalDataAsync(file);
        if (bytes && callback)
            callback(*bytes);
    }
}

} // namespace

void ChatLocalDataManager::ReadChatLocalDataAsync(std::string uid, std::function<void(std::string_view)> cb)
{
    Routines::Start(ReadChatsOf(std::move(uid), std::move(cb)));
}

void ChatLocalDataManager::SavePrivateChatLocalDataAsync(const std::string& uid, const std::string& privateUid,
                                                         std::string_view bytes)
{
    if (const std::optional<std::string> path = ChatPath(uid, privateUid))
        WriteChatLocalDataAsync(*path, bytes);
}

void ChatLocalDataManager::RemovePrivateChatLocalData(const std::string& uid, const std::string& privateUid)
{
    if (const std::optional<std::string> path = ChatPath(uid, privateUid))
        RemoveChatFile(*path);
}

void ChatLocalDataManager::ClearAllPrivateChatLocalData()
{
    // The list also holds the ".new" files that ReadChatsOf skips, so they go too.
    for (const fs::path& file : ChatFiles())
        RemoveChatFile(file);
}

bool ChatLocalDataManager::CheckFileBelongToUid(std::string_view fileName, std::string_view uid)
{
    // Compares the whole id, not a prefix: "12&34_chat.dat" belongs to 12 and not to 1.
    return fileName.substr(0, fileName.find('&')) == uid;
}

Routine<std::optional<std::string>> ChatLocalDataManager::ReadPrivateChatLocalDataAsync(std::string path)
{
    co_await NextFrame();
    co_return Files::Exists(path) ? Files::Read(path) : std::nullopt;
}

void ChatLocalDataManager::WriteChatLocalDataAsync(const std::string& path, std::string_view bytes)
{
    Files::Write(path, bytes);
}

} // namespace brigade
