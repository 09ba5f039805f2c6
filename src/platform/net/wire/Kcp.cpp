#include "platform/net/wire/Kcp.h"

#include <algorithm>
#include <utility>

namespace brigade
{

namespace
{

enum Command : uint8_t
{
    Push = 81,
    Ack = 82,
    AskWindow = 83,
    TellWindow = 84
};

constexpr size_t HeaderSize = 24;
constexpr size_t MaxSegmentData = Kcp::Mtu - HeaderSize;
constexpr size_t MaxWaitingSegments = 8192;

constexpr int FastResendSkips = 2;
constexpr int FirstTimeout = 200;
constexpr int MinTimeoutMargin = 30; ///< the other side acknowledges once a frame
constexpr int MaxTimeout = 2000;

// An early repeat rides on the next datagram that leaves anyway, but not so soon that one burst takes both copies.
constexpr int EarlyRepeats = 2;
constexpr size_t MaxRepeatedData = 400;
constexpr int MinRepeatGap = 10;
constexpr int MaxRepeatGap = 40;

/// Numbers and time stamps wrap around.
int32_t Distance(uint32_t from, uint32_t to)
{
    return static_cast<int32_t>(to - from);
}

} // namespace

struct Kcp::Header
{
    uint32_t conversation;
    uint8_t command;
    uint8_t fragmentsLeft;
    uint16_t window;
    uint32_t stamp;
    uint32_t number;
    uint32_t nextExpected;
    uint32_t length;

    void Fields(auto& visit)
    {
        visit(conversation, command, fragmentsLeft, window, stamp, number, nextExpected, length);
    }
};

bool Kcp::Send(std::string_view message)
{
    if (message.empty() || message.size() > MaxMessage || mWaiting.size() >= MaxWaitingSegments)
        return false;
    for (size_t start = 0; start < message.size(); start += MaxSegmentData)
        mWaiting.push_back({.data = std::string(message.substr(start, MaxSegmentData)),
                            .fragmentsLeft = static_cast<uint8_t>((message.size() - start - 1) / MaxSegmentData)});
    return true;
}

std::optional<int> Kcp::Input(std::string_view segments, int64_t now)
{
    std::optional<Acknowledgement> latest;
    for (wire::Reader reader(segments); !reader.Rest().empty();)
    {
        Header header;
        header.Fields(reader);
        const std::string_view data = reader.Take(header.length);
        if (reader.IsCut() || header.conversation != mConversation || header.command < Push ||
            header.command > TellWindow)
            break;
        // Dropped without a word, it would be sent again for ever.
        mIsBroken |= data.size() > wire::MaxAcceptedDatagram;

        mRemoteWindow = header.window;
        if (header.command == Push)
            Store(header, data);
        else if (header.command == AskWindow)
            mIsWindowAsked = true;
        else if (header.command == Ack)
        {
            if (const uint32_t index = header.number - mFirstInFlight; index < mInFlight.size())
                mInFlight[index].isAcknowledged = true;
            if (!latest || Distance(latest->number, header.number) >= 0)
                latest = {header.number, header.stamp};
        }
        AcknowledgeBelow(header.nextExpected);
    }

    if (!latest)
        return std::nullopt;
    CountSkips(*latest);
    const std::optional<int> sample = RoundTrip::Since(latest->stamp, now);
    if (sample)
        mRoundTrip.Add(*sample);
    return sample;
}

void Kcp::AcknowledgeBelow(uint32_t number)
{
    // A number beyond what was sent is a lie, and one below the window is old news.
    const uint32_t count = number - mFirstInFlight;
    if (count <= mInFlight.size())
        for (uint32_t i = 0; i < count; ++i)
            mInFlight[i].isAcknowledged = true;
    for (; !mInFlight.empty() && mInFlight.front().isAcknowledged; ++mFirstInFlight)
        mInFlight.pop_front();
}

void Kcp::CountSkips(Acknowledgement latest)
{
    const uint32_t index = latest.number - mFirstInFlight;
    if (index >= mInFlight.size())
        return;
    // Only what left after a segment's last copy can have overtaken it.
    for (uint32_t i = 0; i < index; ++i)
        if (Distance(static_cast<uint32_t>(mInFlight[i].sentAt), latest.stamp) >= 0)
            ++mInFlight[i].skips;
}

void Kcp::Store(const Header& header, std::string_view data)
{
    const int32_t ahead = Distance(mNextExpected, header.number);
    if (ahead >= Window)
        return;
    if (mAcknowledgements.size() < 4 * Window)
        mAcknowledgements.push_back({header.number, header.stamp});

    Incoming& slot = mIncoming[header.number % Window];
    if (ahead < 0 || slot.isPresent)
        return;
    slot.data = data;
    slot.fragmentsLeft = header.fragmentsLeft;
    slot.isPresent = true;
}

std::optional<std::string_view> Kcp::Receive()
{
    if (std::exchange(mIsMessageWhole, false))
        mMessage.clear();
    while (!mIsBroken && mIncoming[mNextExpected % Window].isPresent)
    {
        Incoming& slot = mIncoming[mNextExpected++ % Window];
        slot.isPresent = false;
        mMessage += slot.data;
        mIsBroken = mMessage.size() > MaxMessage;
        mIsMessageWhole = slot.fragmentsLeft == 0 && !mMessage.empty() && !mIsBroken;
        if (mIsMessageWhole)
            return mMessage;
    }
    return std::nullopt;
}

void Kcp::Flush(int64_t now, Carrier carrier, FunctionRef<void(std::string_view)> output)
{
    FillWindow(carrier);
    if (!MarkDueSegments(now) && mAcknowledgements.empty() && !mIsWindowAsked)
        return;

    const auto write =
        [&](Command command, uint32_t number, uint32_t stamp, uint8_t fragmentsLeft = 0, std::string_view data = {})
    {
        if (mOutput.size() + HeaderSize + data.size() > Mtu)
        {
            output(mOutput);
            mOutput.clear();
        }
        const auto length = static_cast<uint32_t>(data.size());
        wire::Writer writer(mOutput);
        Header{mConversation, command, fragmentsLeft, Window, stamp, number, mNextExpected, length}.Fields(writer);
        mOutput += data;
    };

    // Every header acknowledges all below mNextExpected. The last acknowledgement goes anyway, for its time stamp.
    for (const Acknowledgement& owed : mAcknowledgements)
        if (Distance(mNextExpected, owed.number) >= 0 || &owed == &mAcknowledgements.back())
            write(Ack, owed.number, owed.stamp);
    mAcknowledgements.clear();
    if (std::exchange(mIsWindowAsked, false))
        write(TellWindow, 0, 0);

    uint32_t nextNumber = mFirstInFlight;
    for (Outgoing& segment : mInFlight)
    {
        const uint32_t number = nextNumber++;
        const bool isRepeat = !segment.isDue && segment.repeatsLeft > 0 && now - segment.sentAt >= MinRepeatGap;
        if (segment.isAcknowledged || !(segment.isDue || isRepeat))
            continue;
        if (isRepeat)
            --segment.repeatsLeft;
        else
        {
            segment.timeout = std::max(segment.timeout, Timeout());
            segment.resendAt = now + segment.timeout;
        }
        segment.isDue = false;
        segment.skips = 0;
        segment.sentAt = now;
        write(Push, number, static_cast<uint32_t>(now), segment.fragmentsLeft, segment.data);
    }

    output(mOutput);
    mOutput.clear();
}

void Kcp::FillWindow(Carrier carrier)
{
    // With the other side's window shut, one segment serves as the probe.
    const size_t window = std::clamp<uint16_t>(mRemoteWindow, 1, Window);
    for (; !mWaiting.empty() && mInFlight.size() < window; mWaiting.pop_front())
    {
        Outgoing& segment = mInFlight.emplace_back(std::move(mWaiting.front()));
        if (carrier == Carrier::Lossy && segment.data.size() <= MaxRepeatedData)
            segment.repeatsLeft = EarlyRepeats;
    }
}

/// Returns whether any segment must leave now.
bool Kcp::MarkDueSegments(int64_t now)
{
    bool isAnyDue = false;
    for (Outgoing& segment : mInFlight)
    {
        if (segment.isAcknowledged)
            continue;
        if (!segment.isDue && (now >= segment.resendAt || segment.skips >= FastResendSkips))
        {
            segment.isDue = true;
            ++mResendCount;
            if (now >= segment.resendAt)
            {
                segment.hasTimedOut = true;
                segment.timeout = std::min(segment.timeout * 3 / 2, MaxTimeout);
            }
        }
        isAnyDue |= segment.isDue || (segment.repeatsLeft > 0 && now - segment.sentAt >= MaxRepeatGap);
    }
    return isAnyDue;
}

void Kcp::ResendAll()
{
    for (Outgoing& segment : mInFlight)
    {
        segment.isDue = true;
        segment.timeout = 0;
    }
}

int Kcp::Timeout() const
{
    if (!mRoundTrip.IsMeasured())
        return FirstTimeout;
    return std::min(mRoundTrip.Smoothed() + std::max(4 * mRoundTrip.Deviation(), MinTimeoutMargin), MaxTimeout);
}

} // namespace brigade
