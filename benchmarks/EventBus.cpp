// An event with two integers to four listeners, beside four virtual calls. It may cost three times as much.

#include "events/EventBus.h"

#include <array>
#include <benchmark/benchmark.h>

namespace brigade
{
namespace
{

struct Listener
{
    virtual ~Listener() = default;
    virtual void OnEvent(int guid, int value) { sum += guid + value; }

    int sum = 0;
};

// A second override, so that the calls have two possible targets. For the event 10000, 1 it adds
// 9999, where the base adds 10001.
struct OtherListener : Listener
{
    void OnEvent(int guid, int value) override { sum += guid - value; }
};

struct Listeners
{
    Listener first, second;
    OtherListener third, fourth;
    // The two types alternate, so each call goes to another override than the one before. The
    // pointers lead to this object's own members; a copy would still point into the original.
    std::array<Listener*, 4> all{&first, &third, &second, &fourth};
};

void FourVirtualCalls(benchmark::State& state)
{
    Listeners listeners;
    for (auto _ : state)
    {
        benchmark::DoNotOptimize(listeners.all);
        for (Listener* const listener : listeners.all)
            listener->OnEvent(10000, 1);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(FourVirtualCalls);

void EventToFourListeners(benchmark::State& state)
{
    Listeners listeners;
    EventBus bus;
    // Fills the bus with 299 keys of four listeners each, 60001 to 60299, so that the dispatch has
    // to find 60071 among many.
    for (int key = 60001; key < 60300; ++key)
        for (Listener* const listener : listeners.all)
            bus.AddEventListener(key, Listen<&Listener::OnEvent>(listener));

    for (auto _ : state)
    {
        bus.DispatchEvent(60071, 10000, 1);
        benchmark::ClobberMemory();
    }
}
BENCHMARK(EventToFourListeners);

} // namespace
} // namespace brigade
