#pragma once

namespace brigade
{

/// What a simulated network does to the traffic of one client, in each direction alike.
struct LinkFaults
{
    int roundTripMs = 0; ///< half of it each way
    int jitterMs = 0;    ///< a round trip is up to so much shorter or longer

    /// The share of packets that are lost, 0 to 1. The stream loses nothing, but stalls until TCP would have resent.
    double loss = 0;
    double duplicates = 0; ///< the share of datagrams that arrive twice
    double reorders = 0;   ///< the share of datagrams that are held back behind later ones

    bool isUdpBlocked = false;
    bool isStreamStalled = false; ///< it stands still while datagrams pass

    /// A tunnel: datagrams vanish and the stream stands still, that of an attempt to reconnect too.
    bool isCut = false;
};

} // namespace brigade
