brigade_benchmark(ConfigTables framework)
target_include_directories(ConfigTables PRIVATE ${CMAKE_SOURCE_DIR}/tests)
