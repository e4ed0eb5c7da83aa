# What every target of the game shares: language level, warnings, sanitizers, the faster tools
# when the machine has them, and the two functions that make a folder a library or a test program.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(GAME_SANITIZE "" CACHE STRING "Sanitizers, as for -fsanitize")

set(CMAKE_CXX_FLAGS_DEBUG "-O1 -g1")
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG")
add_compile_options(-Wall -Wextra -Wno-unused-parameter -ffp-contract=off -fno-fast-math)
# GCC 12 reports these in its own string header when it optimises.
add_compile_options(-Wno-restrict -Wno-stringop-overflow -Wno-stringop-overread -Wno-array-bounds)
# Only where changes are let in: whoever builds the game has it whatever his compiler warns of. A release never, since
# optimising brings false alarms that differ from compiler to compiler.
if(GAME_WARNINGS_ARE_ERRORS AND NOT CMAKE_BUILD_TYPE STREQUAL "Release")
  add_compile_options(-Werror)
endif()
if(GAME_SANITIZE)
  add_compile_options(-fsanitize=${GAME_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer)
  # At a fixed place: the sanitizers' data points to itself a million times, which each start would mend.
  add_link_options(-fsanitize=${GAME_SANITIZE} -no-pie)
  if(GAME_SANITIZE MATCHES "thread")
    # GCC 12 loses sight of what was initialised there.
    add_compile_options(-Wno-maybe-uninitialized)
  endif()
  if(GAME_SANITIZE MATCHES "undefined")
    # What the address sanitizer or a crash shows anyway doubles the time to compile.
    add_compile_options(-fno-sanitize=vptr,null,alignment,object-size)
  endif()
endif()

# Unity build: most folders are compiled as one file each, which takes a third of the time. tools/unity.py chooses the
# files, and leaves out folders with uncommitted changes, where each change shall compile one file only.
set(is_new ON)
if(DEFINED CACHE{GAME_CCACHE})
  # Configured before unity builds existed: switching would compile everything again.
  set(is_new OFF)
endif()
option(GAME_UNITY_BUILD "Compile the files of a folder together" ${is_new})
if(GAME_UNITY_BUILD)
  find_program(GAME_PYTHON python3 REQUIRED)
  execute_process(COMMAND "${GAME_PYTHON}" "${CMAKE_SOURCE_DIR}/tools/unity.py" "${CMAKE_BINARY_DIR}"
                  COMMAND_ERROR_IS_FATAL ANY)
  include("${CMAKE_BINARY_DIR}/unity/units.cmake")
endif()

find_program(GAME_CCACHE ccache)
if(GAME_CCACHE)
  # A precompiled header needs the sloppiness; the base folder lets two checkouts share results.
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
      CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${GAME_CCACHE})
  add_compile_options(-fpch-preprocess -ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)
endif()
# Archives name their objects, and hold no copies.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcT <TARGET> <LINK_FLAGS> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qT <TARGET> <LINK_FLAGS> <OBJECTS>")

find_program(GAME_MOLD mold)
if(GAME_MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# One precompiled header for the code and one for the tests; each target having its own made up most of a build.
# The compiler refuses one that was made with other flags: what only some packages define is defined for all.
add_compile_definitions(_DEFAULT_SOURCE _XOPEN_SOURCE=600 _REENTRANT)
if(NOT EXISTS "${CMAKE_BINARY_DIR}/Precompiled.cpp")
  file(WRITE "${CMAKE_BINARY_DIR}/Precompiled.cpp" "")
endif()
function(precompile name)
  cmake_parse_arguments(ARG "" "" "LINKS;OPTIONS;HEADERS" ${ARGN})
  add_library(${name} OBJECT "${CMAKE_BINARY_DIR}/Precompiled.cpp")
  target_link_libraries(${name} PRIVATE spdlog::spdlog Threads::Threads ${ARG_LINKS})
  target_compile_options(${name} PRIVATE ${ARG_OPTIONS})
  # Not by its path: two checkouts then make the same one, and with it share all that they compile.
  target_include_directories(${name} PRIVATE "${CMAKE_SOURCE_DIR}/src")
  target_precompile_headers(${name} PRIVATE <StandardLibrary.h> ${ARG_HEADERS})
endfunction()
# The tests' own code is compiled for speed of building; what it tests keeps every check.
set(GAME_TEST_OPTIONS $<$<CONFIG:Debug>:-O0> -fno-sanitize=undefined)
precompile(precompiled)
precompile(precompiled_tests LINKS GTest::gtest OPTIONS ${GAME_TEST_OPTIONS} HEADERS <gtest/gtest.h>)

# All .cpp files below the current folder, or the units that include them; a folder below with a CMakeLists.txt of its
# own keeps its files.
function(game_sources result)
  # Relative, because the path of the project may hold characters that mean something in a regular expression.
  file(GLOB_RECURSE sources RELATIVE "${CMAKE_CURRENT_SOURCE_DIR}" CONFIGURE_DEPENDS
       "${CMAKE_CURRENT_SOURCE_DIR}/*.cpp")
  file(GLOB_RECURSE inner RELATIVE "${CMAKE_CURRENT_SOURCE_DIR}" CONFIGURE_DEPENDS
       "${CMAKE_CURRENT_SOURCE_DIR}/*/CMakeLists.txt")
  foreach(list ${inner})
    get_filename_component(folder "${list}" DIRECTORY)
    list(FILTER sources EXCLUDE REGEX "^${folder}/")
  endforeach()
  set(compiled "")
  foreach(source ${sources})
    file(RELATIVE_PATH path "${CMAKE_SOURCE_DIR}" "${CMAKE_CURRENT_SOURCE_DIR}/${source}")
    get_property(unit GLOBAL PROPERTY "unit of ${path}")
    if(unit)
      list(APPEND compiled "${unit}")
    else()
      list(APPEND compiled "${source}")
    endif()
  endforeach()
  list(REMOVE_DUPLICATES compiled)
  set(${result} ${compiled} PARENT_SCOPE)
endfunction()

# game_library(name FOLDER folder [RECURSE] LINKS targets...)
# One folder is one library. What it links, and what comes with that, is all that its files may include:
# tests/house looks.
function(game_library name)
  cmake_parse_arguments(ARG "" "" "LINKS;PRIVATE_LINKS" ${ARGN})
  game_sources(sources)
  # A Main.cpp is a program's, and linked by name.
  list(FILTER sources EXCLUDE REGEX "(^|/)Main\\.cpp$")
  if(NOT sources)
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE "${CMAKE_SOURCE_DIR}/src")
    target_link_libraries(${name} INTERFACE ${ARG_LINKS} ${ARG_PRIVATE_LINKS})
    return()
  endif()
  add_library(${name} STATIC ${sources})
  target_include_directories(${name} PUBLIC "${CMAKE_SOURCE_DIR}/src")
  target_link_libraries(${name} PUBLIC ${ARG_LINKS} PRIVATE ${ARG_PRIVATE_LINKS})
  target_precompile_headers(${name} REUSE_FROM precompiled)
endfunction()

# Part of each test program.
add_library(test_environment OBJECT tests/OwnTemporaryFolder.cpp tests/SmallQuarantine.cpp)
target_compile_options(test_environment PRIVATE ${GAME_TEST_OPTIONS})

# Builds the test programs that also run under the thread sanitizer.
add_custom_target(thread_tests)

# game_test(name [CROSSES_THREADS] LINKS targets...): all .cpp files below the current folder, as one test
# program. CROSSES_THREADS has ./test run it under the thread sanitizer too; THREADED, only the tests that match the
# filter.
function(game_test name)
  cmake_parse_arguments(ARG "CROSSES_THREADS" "THREADED" "LINKS" ${ARGN})
  game_sources(sources)
  if(NOT sources)
    return()
  endif()
  add_executable(${name} ${sources})
  target_include_directories(${name} PRIVATE "${CMAKE_SOURCE_DIR}/tests")
  target_link_libraries(${name} PRIVATE test_environment ${ARG_LINKS} GTest::gmock GTest::gtest GTest::gtest_main)
  target_precompile_headers(${name} REUSE_FROM precompiled_tests)
  # Tests run in the source folder. No path of the checkout here: two checkouts share compiled tests.
  target_compile_definitions(${name} PRIVATE GAME_SOURCE_FOLDER=".")
  target_compile_options(${name} PRIVATE ${GAME_TEST_OPTIONS})
  if(ARG_CROSSES_THREADS OR ARG_THREADED)
    add_dependencies(thread_tests ${name})
  endif()
  include(GoogleTest)
  set(discovery DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60 WORKING_DIRECTORY "${CMAKE_SOURCE_DIR}")
  set(properties TIMEOUT 1200 ENVIRONMENT "XDG_CACHE_HOME=${CMAKE_BINARY_DIR}/cache")
  if(ARG_CROSSES_THREADS)
    gtest_discover_tests(${name} TEST_FILTER "-*.DISABLED_*" ${discovery} PROPERTIES ${properties} LABELS threads)
    return()
  endif()
  if(ARG_THREADED)
    gtest_discover_tests(${name} TEST_FILTER "${ARG_THREADED}" ${discovery} PROPERTIES ${properties} LABELS threads)
  endif()
  gtest_discover_tests(${name} TEST_FILTER "-*.DISABLED_*:${ARG_THREADED}" ${discovery} PROPERTIES ${properties})
endfunction()
