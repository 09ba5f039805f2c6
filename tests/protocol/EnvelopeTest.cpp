/*
 * Sends packets through Envelope and back: head and body must survive, broken input must be
 * refused without harming the next packet, and a handler gets a body only if it fits the command.
 * One Envelope often decodes several packets in a row, since that reuse is part of what is
 * checked.
 */
#include "protocol/Envelope.h"

#include "protocol/MessageText.h"
#include "support/CapturedLog.h"

namespace brigade
{

TEST(Envelope, BringsBackWhatWasSent)
{
    Envelope request(5017);
    request.Body().mutable_get_history_frame_req()->set_start_frame(7);
    request.SetSequence(1000);
    std::string packet;
    request.Encode(packet);

    Envelope received;
    // Leaves a result of -3 and another body behind. The next packet has no ret, so the 0 expected
    // below proves that Decode starts afresh.
    ASSERT_TRUE(received.Decode(Packet("head { cmd: 9007 ret: -3 } cs_body { battle_start_ntf {} }")));
    EXPECT_EQ(received.Result(), -3);
    ASSERT_TRUE(received.Decode(packet));
    EXPECT_EQ(received.Command(), 5017);
    EXPECT_EQ(received.Result(), 0);
    EXPECT_EQ(received.Sequence(), 1000);
    EXPECT_EQ(received.BodyOf(5017)->get_history_frame_req().start_frame(), 7);
}

TEST(Envelope, DropsWhatIsMalformedOrHasNoHead)
{
    CapturedLog log;
    Envelope envelope;
    EXPECT_FALSE(envelope.Decode("")) << "no head";
    EXPECT_FALSE(envelope.Decode(Packet("cs_body { ping_rsp {} }"))) << "no head";
    EXPECT_TRUE(log.lines.empty());

    std::string packet = Packet("head { cmd: 9001 } cs_body { server_error_ntf { err_str: 'full' } }");
    packet.pop_back();
    EXPECT_FALSE(envelope.Decode(packet));
    EXPECT_TRUE(log.Has(LogLevel::Error, "server_error_ntf"));
    EXPECT_TRUE(envelope.Decode(Packet("head {}"))) << "the next one is read as usual";

    // A flood of them is counted.
    for (int i = 1; i < 1000; ++i)
        envelope.Decode(packet);
    // There were 1000 failures, one above and 999 in the loop, but a line appears only at the 1st,
    // 2nd, 4th and so on up to the 512th: ten powers of two.
    EXPECT_EQ(log.lines.size(), 10);
    EXPECT_TRUE(log.Has(LogLevel::Error, "512 so far"));
}

TEST(Envelope, ReadsATextThatWasCutInsideACharacter)
{
    std::string packet =
        Packet("head { cmd: 9023 } cs_body { invite_to_team_ntf { nickname: 'cook \xE5\xA4\xA7' uid: 5 } }");
    // Swaps one byte for another, so the lengths in the packet stay right and only the text is
    // invalid. The two bytes left of the character become a question mark each; the x stays.
    packet.replace(packet.find('\xA7'), 1, "x");

    Envelope envelope;
    ASSERT_TRUE(envelope.Decode(packet));
    const auto& invitation = envelope.BodyOf(9023)->invite_to_team_ntf();
    EXPECT_EQ(invitation.nickname(), "cook ??x");
    EXPECT_EQ(invitation.uid(), 5);
}

TEST(Envelope, GivesAHandlerNoBodyButItsOwn)
{
    CapturedLog log;
    Envelope envelope;
    ASSERT_TRUE(envelope.Decode(Packet("head { cmd: 9009 } cs_body { battle_stage_ntf {} }")));
    // The command and the body disagree, and a handler that trusted the number would read an empty
    // message of its own kind.
    EXPECT_EQ(envelope.BodyOf(9009), nullptr);
    EXPECT_TRUE(log.Has(LogLevel::Error, "battle_report_ntf: it carries battle_stage_ntf"));

    // Commands that only the scripts know pass, whatever their number.
    ASSERT_TRUE(envelope.Decode(std::string("\x0A\x03\x08\x8F\x27\x12\x04\xFA\xB8\x02\x00", 11)));
    EXPECT_EQ(envelope.Command(), 5007);
    EXPECT_EQ(envelope.BodyOf(5007), nullptr);
    EXPECT_EQ(Envelope::CommandName(5007), "5007");
    EXPECT_EQ(Envelope::CommandName(5010), "report_battle_rsp");
}

} // namespace brigade
