#pragma once

#include "platform/scene/Routine.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace brigade
{

/// Keeps the private chats of the device's accounts, one file for each account and partner. Only the scripts know what
/// the bytes mean. An id that holds a path separator or an "&" is refused and logged.
class ChatLocalDataManager
{
public:
    /// Hands each file of the account to the callback, one a frame; an unreadable one is skipped.
    static void ReadChatLocalDataAsync(std::string uid, std::function<void(std::string_view bytes)> cb);

    /// Replaces the file of a pair, atomically.
    static void SavePrivateChatLocalDataAsync(const std::string& uid, const std::string& privateUid,
                                              std::string_view bytes);

    static void RemovePrivateChatLocalData(const std::string& uid, const std::string& privateUid);

    /// Deletes the files of all accounts.
    static void ClearAllPrivateChatLocalData();

    /// Whether the name, up to its first "&", is the account's id.
    static bool CheckFileBelongToUid(std::string_view fileName, std::string_view uid);

    /// One whole file, a frame later; nothing when it is missing or unreadable.
    static Routine<std::optional<std::string>> ReadPrivateChatLocalDataAsync(std::string path);

    /// Replaces one file. It is written when this returns, so that saves and removals keep their order.
    static void WriteChatLocalDataAsync(const std::string& path, std::string_view bytes);
};

} // namespace brigade
