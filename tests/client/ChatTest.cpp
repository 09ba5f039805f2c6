/*
 * Saves, reads and removes private chats in a temporary folder and compares what comes back with
 * what was stored. A read hands each text to a callback, and both tests end by checking how much
 * was logged.
 */
#include "client/chat/ChatLocalDataManager.h"
#include "support/CapturedLog.h"
#include "support/Scene.h"
#include "support/TemporaryFolder.h"

namespace brigade
{
namespace
{

class ChatFiles : public SceneTest
{
protected:
    using Chat = ChatLocalDataManager;
    using Texts = std::vector<std::string>;

    // The callback fills a local list by reference, so the read has to finish within these ten
    // rounds.
    static Texts ChatsOf(const std::string& uid)
    {
        Texts chats;
        Chat::ReadChatLocalDataAsync(uid, [&](std::string_view bytes) { chats.emplace_back(bytes); });
        Run(10);
        return chats;
    }

    TemporaryFolder folder;
    CapturedLog log;
};

TEST_F(ChatFiles, AnAccountReadsTheLastSaveOfEachOfItsOwnChats)
{
    EXPECT_EQ(ChatsOf("12"), Texts{});
    Chat::SavePrivateChatLocalDataAsync("12", "34", "a long first text");
    Chat::SavePrivateChatLocalDataAsync("12", "34", "short");
    Chat::SavePrivateChatLocalDataAsync("12", "56", "");
    Chat::SavePrivateChatLocalDataAsync("123", "7", "another's");
    // Account 12 owns what begins with "12&", whatever the suffix, but not the half-written .new
    // file or the chats of account 123.
    Files::Write(folder / "chat_local_data/12&x.bin", "any suffix");
    Files::Write(folder / "chat_local_data/12&34_chat.dat.new", "half a sa");
    EXPECT_EQ(ChatsOf("12"), (Texts{"short", "", "any suffix"}));

    Chat::RemovePrivateChatLocalData("12", "34");
    // Removing a chat that does not exist is no error and logs nothing.
    Chat::RemovePrivateChatLocalData("12", "99");
    EXPECT_EQ(ChatsOf("12"), (Texts{"", "any suffix"}));

    Chat::ClearAllPrivateChatLocalData();
    EXPECT_TRUE(std::filesystem::is_empty(folder / "chat_local_data"));
    EXPECT_TRUE(log.lines.empty());
}

TEST_F(ChatFiles, AnIdCannotLeaveTheFolderOrItsAccount)
{
    Files::Write(folder / "x&1_chat.dat", "outside");
    for (const std::string uid : {"../x", "..\\x", "12&3"})
        Chat::SavePrivateChatLocalDataAsync(uid, "1", "changed");
    Chat::SavePrivateChatLocalDataAsync("12", "/../../x&1", "changed");
    Chat::RemovePrivateChatLocalData("../x", "1");

    EXPECT_EQ(Files::Read(folder / "x&1_chat.dat"), "outside");
    EXPECT_FALSE(std::filesystem::exists(folder / "chat_local_data"));
    // Three account ids, one chat id and one removal were refused, with one line each.
    EXPECT_EQ(log.lines.size(), 5u);
}

} // namespace
} // namespace brigade
