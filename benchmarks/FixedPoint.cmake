brigade_benchmark(FixedPoint fixedpoint)
target_include_directories(FixedPoint PRIVATE ${CMAKE_SOURCE_DIR}/tests)
