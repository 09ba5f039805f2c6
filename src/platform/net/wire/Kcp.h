#pragma once

#include "core/FunctionRef.h"
#include "platform/net/wire/RoundTrip.h"
#include "platform/net/wire/Wire.h"

#include <array>
#include <deque>
#include <vector>

namespace brigade
{

/// One end of a KCP conversation: ordered, reliable messages over datagrams, in the protocol's fast mode (no delay,
/// resend after two skips, no congestion window). Small segments are also sent again twice without waiting for a loss,
/// since in lockstep one late frame holds up all that follow. It owns no socket; times are in milliseconds.
class Kcp
{
public:
    static constexpr size_t MaxMessage = 64 << 10;

    /// The most that one call of the output gets.
    static constexpr size_t Mtu = wire::MaxDatagram - wire::DatagramHeaderSize;

    /// What carries the segments.
    enum class Carrier
    {
        Lossy,
        Reliable ///< early repeats would be waste
    };

    explicit Kcp(uint32_t conversation) : mConversation(conversation) {}

    /// Queues a message of 1 to MaxMessage bytes. False when too much is unacknowledged already.
    bool Send(std::string_view message);

    /// Takes in segments up to the first that is malformed. Returns the round trip, if they measured one.
    std::optional<int> Input(std::string_view segments, int64_t now);

    /// The next message, valid until the next call. Take them all after each Input: only that moves the window.
    std::optional<std::string_view> Receive();

    /// Hands out the acknowledgements and the segments that are due.
    void Flush(int64_t now, Carrier carrier, FunctionRef<void(std::string_view)> output);

    /// Has the next Flush send all that is unacknowledged: the route has changed, and what was on the old one is lost.
    void ResendAll();

    /// Whether the oldest unacknowledged segment has timed out.
    bool IsStalled() const { return !mInFlight.empty() && mInFlight.front().hasTimedOut; }

    /// The other side has sent a message or a segment beyond the limit; nothing is received any more.
    bool IsBroken() const { return mIsBroken; }

    /// Segments that were sent again because they seemed lost; early repeats do not count.
    int ResendCount() const { return mResendCount; }

private:
    static constexpr uint16_t Window = 256;

    struct Header;

    struct Outgoing
    {
        std::string data;
        uint8_t fragmentsLeft = 0;
        bool isAcknowledged = false;
        bool isDue = true;
        bool hasTimedOut = false;
        int skips = 0; ///< acknowledgements of later segments since it was last sent
        int repeatsLeft = 0;
        int timeout = 0; ///< 0 until it is first sent
        int64_t sentAt = 0;
        int64_t resendAt = 0;
    };

    struct Incoming
    {
        std::string data;
        uint8_t fragmentsLeft = 0;
        bool isPresent = false;
    };

    struct Acknowledgement
    {
        uint32_t number;
        uint32_t stamp;
    };

    void AcknowledgeBelow(uint32_t number);
    void CountSkips(Acknowledgement latest);
    void Store(const Header& header, std::string_view data);
    void FillWindow(Carrier carrier);
    bool MarkDueSegments(int64_t now);
    int Timeout() const;

    const uint32_t mConversation;
    RoundTrip mRoundTrip;
    int mResendCount = 0;

    std::deque<Outgoing> mWaiting;
    std::deque<Outgoing> mInFlight; ///< numbered from mFirstInFlight on
    uint32_t mFirstInFlight = 0;
    uint16_t mRemoteWindow = 128;

    std::array<Incoming, Window> mIncoming; ///< a ring, indexed by number
    uint32_t mNextExpected = 0;
    std::vector<Acknowledgement> mAcknowledgements; ///< owed to the other side
    bool mIsWindowAsked = false;
    std::string mMessage; ///< being reassembled, or handed out last
    bool mIsMessageWhole = false;
    bool mIsBroken = false;

    std::string mOutput;
};

} // namespace brigade
