brigade_benchmark(EventBus events)
