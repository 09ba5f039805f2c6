#pragma once

namespace brigade
{

/// The two ways in which a connection carries messages. Each keeps its own order.
enum class Channel
{
    Stream, ///< TCP
    Kcp     ///< KCP over UDP, or through the stream while no UDP gets through
};

} // namespace brigade
