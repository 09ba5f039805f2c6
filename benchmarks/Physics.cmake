brigade_benchmark(Physics physics)
target_include_directories(Physics PRIVATE ${CMAKE_SOURCE_DIR}/tests)
