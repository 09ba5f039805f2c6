// The delay from a command to its frame on a bad network, in virtual time: the counters matter, not the time of a run.

#include "support/net/FrameRelay.h"

#include <benchmark/benchmark.h>

namespace brigade
{
namespace
{

/// Three minutes at a round trip of 150 ms with 50 ms of jitter.
void CommandDelay(benchmark::State& state, Channel channel, bool isUdpBlocked)
{
    constexpr int RoundTripMs = 150, Seconds = 180;
    for (auto _ : state)
    {
        FrameRelay relay(channel);
        relay.Faults() = {
            .roundTripMs = RoundTripMs, .jitterMs = 50, .loss = state.range(0) / 100.0, .isUdpBlocked = isUdpBlocked};
        relay.Play(5000, state.range(1));
        const int64_t sent = relay.client.Sent().bytes, received = relay.client.Received().bytes;
        const FrameRelay::Delays delays = relay.Play(Seconds * 1000, state.range(1));
        state.counters["median_ms"] = delays.Percentile(50);
        state.counters["p99_ms"] = delays.Percentile(99);
        state.counters["max_ms"] = delays.Percentile(100);
        state.counters["up_B/s"] = double(relay.client.Sent().bytes - sent) / Seconds;
        state.counters["down_B/s"] = double(relay.client.Received().bytes - received) / Seconds;
    }
}

void Networks(benchmark::internal::Benchmark* benchmark)
{
    benchmark->ArgNames({"loss%", "framesPerCommand"})->ArgsProduct({{0, 10, 30}, {2, 30}})->Iterations(1);
}

BENCHMARK_CAPTURE(CommandDelay, Kcp, Channel::Kcp, false)->Apply(Networks);
BENCHMARK_CAPTURE(CommandDelay, KcpWithUdpBlocked, Channel::Kcp, true)->Apply(Networks);
BENCHMARK_CAPTURE(CommandDelay, PlainStream, Channel::Stream, false)->Apply(Networks);

} // namespace
} // namespace brigade
