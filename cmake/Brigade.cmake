# What every target of the house shares: the language, the warnings, and the flags that keep battles equal.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

# The packages of many folders.
find_package(fmt REQUIRED)
find_package(Protobuf REQUIRED)

# Clang mangles one template of {fmt} differently from the GCC that built Debian's library.
if(CMAKE_CXX_COMPILER_ID STREQUAL Clang)
  add_compile_definitions(FMT_HEADER_ONLY)
endif()

# Programs find the schemas' libraries relative to themselves, so that the package may lie anywhere.
set(CMAKE_BUILD_RPATH_USE_ORIGIN ON)

# Paths below the base are hashed as relative ones, and the folder that debug information names is not hashed: two work
# trees share what they compile. ccache leaves paths with a space absolute in lists of dependencies: others would get a
# list of this tree's sources, and miss changes in their own.
find_program(CCACHE ccache)
if(CCACHE AND NOT CMAKE_SOURCE_DIR MATCHES " ")
  set(launcher ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
  set(CMAKE_C_COMPILER_LAUNCHER ${launcher})
  set(CMAKE_CXX_COMPILER_LAUNCHER ${launcher})
endif()

# On 64-bit ARM, that of Debian 12 fails when a library calls some thousands of functions.
find_program(MOLD mold)
if(MOLD AND CMAKE_SYSTEM_PROCESSOR STREQUAL x86_64)
  add_link_options(-fuse-ld=mold)
endif()

# Signed overflow wraps, and no compiler may fuse a multiplication with an addition: both would differ between devices.
# Without errno, roots and roundings of floating-point numbers are single instructions.
add_compile_options(-fwrapv -ffp-contract=off -fno-math-errno)

option(BRIGADE_SANITIZE "Build our own code with the address and undefined-behaviour sanitizers" OFF)
if(BRIGADE_SANITIZE)
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
  # GCC 12's address sanitizer crashes at the start of every few position-independent programs where the kernel randomises
  # 32 bits of an address, as on Ubuntu.
  add_link_options($<$<STREQUAL:$<TARGET_PROPERTY:TYPE>,EXECUTABLE>:-no-pie>)
endif()

# The warnings of our own code; generated code does not link this. Only the presets that check a change make errors of
# them, since every new compiler has others. Schemas put names such as "name" into the global namespace, so only locals
# that hide locals count.
add_library(brigade_warnings INTERFACE)
target_compile_options(brigade_warnings INTERFACE
  -Wall -Wextra $<$<CXX_COMPILER_ID:GNU>:-Wshadow=local> -Wnon-virtual-dtor -Woverloaded-virtual)
# It takes every reference that a function with a temporary argument returns for a dangling one.
if(CMAKE_CXX_COMPILER_ID STREQUAL GNU AND CMAKE_CXX_COMPILER_VERSION VERSION_GREATER_EQUAL 13)
  target_compile_options(brigade_warnings INTERFACE -Wno-dangling-reference)
endif()

# brigade_unity(TARGET): compiles the sources of each folder as one translation unit, since most of the time goes into
# parsing the same headers. Names in anonymous namespaces must therefore be unique within a folder.
option(BRIGADE_UNITY "Compile the large libraries one folder at a time" ON)
function(brigade_unity target)
  get_target_property(sources ${target} SOURCES)
  foreach(source IN LISTS sources)
    cmake_path(GET source PARENT_PATH folder)
    cmake_path(GET folder FILENAME group)
    set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group})
  endforeach()
  set_target_properties(${target} PROPERTIES UNITY_BUILD ${BRIGADE_UNITY} UNITY_BUILD_MODE GROUP)
endfunction()

# brigade_library(NAME [libraries...]): the library of the current folder, made of all its sources.
function(brigade_library name)
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp *.h)
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  target_link_libraries(${name} PUBLIC ${ARGN} PRIVATE brigade_warnings)
endfunction()

# brigade_tests(FOLDER [libraries...]): one test program for the folder of tests/ that mirrors src/FOLDER. It runs
# whole and shuffled, and prints its seed first; GTEST_RANDOM_SEED=N repeats that order. It fails when a
# GTEST_FILTER leaves it without any.
function(brigade_tests folder)
  string(REPLACE "/" "_" name ${folder}_tests)
  string(REGEX REPLACE "/.*" "" library ${folder})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
  add_executable(${name} ${sources})
  target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR}/tests)
  target_link_libraries(${name} PRIVATE ${library} ${ARGN} GTest::gmock GTest::gtest_main brigade_warnings)
  add_test(NAME ${folder} COMMAND ${name} --gtest_shuffle)
  set_tests_properties(${folder} PROPERTIES TIMEOUT 1500 FAIL_REGULAR_EXPRESSION "Running 0 tests"
    ENVIRONMENT SDL_AUDIODRIVER=dummy
    # The device's writable folder, or else it would be in the home of whoever runs the tests.
    ENVIRONMENT_MODIFICATION XDG_DATA_HOME=set:${CMAKE_BINARY_DIR}/home/${name})
endfunction()

# brigade_schemas(NAME): the .proto files of the current folder as one shared library, so that it is built once and no
# schema is dropped because only reflection refers to it. Its headers are included by their bare names.
function(brigade_schemas name)
  set(out ${CMAKE_BINARY_DIR}/generated/${name})
  file(MAKE_DIRECTORY ${out})
  file(GLOB protos CONFIGURE_DEPENDS *.proto)
  set(from ${CMAKE_CURRENT_SOURCE_DIR})
  set(to ${out})
  # protoc does not escape the spaces of the paths that it writes into a dependency file. Relative ones have none, but lead
  # astray where build/ is a symbolic link.
  if("${from}${to}" MATCHES " ")
    file(RELATIVE_PATH from ${CMAKE_CURRENT_BINARY_DIR} ${from})
    file(RELATIVE_PATH to ${CMAKE_CURRENT_BINARY_DIR} ${to})
  endif()
  foreach(proto IN LISTS protos)
    get_filename_component(stem ${proto} NAME_WE)
    # protoc complains of imports that a schema does not use; it is heard only when it fails.
    add_custom_command(
      OUTPUT ${out}/${stem}.pb.cc ${out}/${stem}.pb.h
      COMMAND sh -c [[log=$1; shift; "$@" 2>"$log" || { cat "$log" >&2; exit 1; }]] protoc ${out}/${stem}.log
              $<TARGET_FILE:protobuf::protoc> --cpp_out=${to} --dependency_out=${to}/${stem}.d -I${from} ${from}/${stem}.proto
      DEPENDS ${proto}
      DEPFILE ${out}/${stem}.d
      WORKING_DIRECTORY ${CMAKE_CURRENT_BINARY_DIR}
      COMMENT "Generating ${name}/${stem}.pb.cc"
      VERBATIM)
    list(APPEND sources ${out}/${stem}.pb.cc)
  endforeach()
  add_library(${name} SHARED ${sources})
  set_target_properties(${name} PROPERTIES LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/package)
  # Its assertions would name the folder of the build in the package.
  target_compile_options(${name} PRIVATE -g0 -w -fmacro-prefix-map=${CMAKE_BINARY_DIR}/=)
  if(BRIGADE_SANITIZE OR BRIGADE_SIMULATION_ONLY)
    # These builds check our own code: the generated one is only built as quickly as possible.
    target_compile_options(${name} PRIVATE -O0 -fno-sanitize=all)
  endif()
  target_include_directories(${name} SYSTEM PUBLIC ${out})
  target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
  target_link_libraries(${name} PUBLIC protobuf::libprotobuf)
  # Programs may find messages by name only.
  target_link_options(${name} INTERFACE LINKER:--no-as-needed)
endfunction()
