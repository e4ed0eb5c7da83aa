# Settings for all targets: language standard, warnings, sanitizers, and ccache and mold if they are installed. Defines
# game_library and game_test, which build a folder as a library or as a test program.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(GAME_SANITIZE "" CACHE STRING "Sanitizers, as for -fsanitize")

set(CMAKE_CXX_FLAGS_DEBUG "-O1 -g1")
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG")
add_compile_options(-Wall -Wextra -Wno-unused-parameter -ffp-contract=off -fno-fast-math)
# False positives of GCC in its own string and vector headers, when it optimises.
add_compile_options(-Wno-restrict -Wno-stringop-overflow -Wno-stringop-overread -Wno-array-bounds
                    -Wno-free-nonheap-object)
# Other compilers know other warnings, which shouldn't break a build. In releases, optimisation causes false positives.
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU" AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13
   AND NOT CMAKE_BUILD_TYPE STREQUAL "Release")
  add_compile_options(-Werror)
endif()
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
  # Collects the compiler's garbage less often, which saves a twentieth of the compile time for 150 MB more memory.
  add_compile_options(--param=ggc-min-heapsize=300000)
endif()
if(GAME_SANITIZE)
  add_compile_options(-fsanitize=${GAME_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer)
  # Without PIE, since the sanitizers' data contains many pointers, which would be relocated at each start.
  add_link_options(-fsanitize=${GAME_SANITIZE} -no-pie)
  # False positives of GCC 12 with sanitizers.
  add_compile_options(-Wno-maybe-uninitialized)
  if(GAME_SANITIZE MATCHES "undefined")
    # These checks would make compiling much slower. The address sanitizer finds most of their errors, too.
    add_compile_options(-fno-sanitize=vptr,null,alignment,object-size,pointer-overflow)
  endif()
  if(GAME_SANITIZE MATCHES "address")
    # This check takes a seventh of the compile time, and compiler warnings find most of its errors.
    add_compile_options(-fno-sanitize-address-use-after-scope)
  endif()
endif()

# Starts only as many compilers as fit into the memory beside 1.5 GB of other programs. Most need 600 MB, some 1.3 GB,
# and tests with sanitizers up to 1.6 GB.
cmake_host_system_information(RESULT memory QUERY TOTAL_PHYSICAL_MEMORY)
# The memory limit of a container, for cgroups v2 and v1. Without a limit, the first file contains "max".
foreach(file memory.max memory/memory.limit_in_bytes)
  if(EXISTS "/sys/fs/cgroup/${file}")
    file(STRINGS "/sys/fs/cgroup/${file}" limit REGEX "^[0-9]+$")
    if(limit)
      math(EXPR limit "${limit} / 1048576")
      if(limit LESS memory)
        set(memory ${limit})
      endif()
    endif()
  endif()
endforeach()
set(megabytes_per_compiler 1000)
if(GAME_SANITIZE)
  set(megabytes_per_compiler 1500)
endif()
math(EXPR compilers "(${memory} - 1500) / ${megabytes_per_compiler}")
if(compilers LESS 1)
  set(compilers 1)
endif()
set_property(GLOBAL PROPERTY JOB_POOLS compilers=${compilers})
set(CMAKE_JOB_POOL_COMPILE compilers)

# Unity build: compiles neighbouring files of a library as one, since headers take most of the compile time. Files that
# were changed or added since they were joined are compiled alone, so that further changes take seconds.
set(last_joined "${CMAKE_BINARY_DIR}/last-joined")
set(last_configured "${CMAKE_BINARY_DIR}/last-configured")
file(GLOB_RECURSE files src/*.cpp tests/*.cpp)
set(changed 0)
foreach(file ${files})
  # True also in a new build folder, which lacks the second file.
  if("${file}" IS_NEWER_THAN "${last_configured}")
    math(EXPR changed "${changed} + 1")
  endif()
endforeach()
file(TOUCH "${last_configured}")
# Joins all files in a new build folder, and again after a large merge.
set(join_all OFF)
if(changed GREATER 50)
  set(join_all ON)
  file(TOUCH "${last_joined}")
endif()
# GCC takes included files for headers, and warns about their classes that use unnamed namespaces.
add_compile_options(-Wno-subobject-linkage)

# Compiles up to `size` files of the target together, except those whose paths match `alone`.
function(compile_together target size alone)
  # Remembers the files, so that added ones don't change the units.
  if(join_all OR NOT DEFINED CACHE{GAME_FILES_OF_${target}})
    get_target_property(files ${target} SOURCES)
    set(GAME_FILES_OF_${target} "${files}" CACHE INTERNAL "")
  endif()
  set(count 0)
  foreach(file ${GAME_FILES_OF_${target}})
    math(EXPR unit "${count} / ${size}")
    math(EXPR count "${count} + 1")
    set(path "${CMAKE_CURRENT_SOURCE_DIR}/${file}")
    if(EXISTS "${path}" AND NOT "${path}" IS_NEWER_THAN "${last_joined}" AND NOT "${file}" MATCHES "${alone}")
      set_property(SOURCE "${file}" PROPERTY UNITY_GROUP ${unit})
      set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS "${path}")
    endif()
  endforeach()
  # Many files define a `logger`. Other functions need unique names, which tools/names.py checks before each build.
  set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP UNITY_BUILD_UNIQUE_ID OWN_LOGGER
                        UNITY_BUILD_CODE_BEFORE_INCLUDE "#define logger OWN_LOGGER")
endfunction()

find_program(GAME_CCACHE ccache)
if(GAME_CCACHE)
  # ccache supports precompiled headers only with pch_defines and time_macros. CCACHE_BASEDIR and CCACHE_NOHASHDIR let
  # checkouts share results.
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env
      CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
      CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${GAME_CCACHE})
  add_compile_options(-fpch-preprocess -ffile-prefix-map=${CMAKE_SOURCE_DIR}=.)
endif()
# Thin archives, which refer to their object files instead of copying them.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcT <TARGET> <LINK_FLAGS> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qT <TARGET> <LINK_FLAGS> <OBJECTS>")

find_program(GAME_MOLD mold)
if(GAME_MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# One precompiled header for the code and one for the tests, since one per target would slow down the build. GCC rejects
# a precompiled header if the definitions differ, so those that only some packages need are set for all targets.
add_compile_definitions(_DEFAULT_SOURCE _XOPEN_SOURCE=600 _REENTRANT)
if(NOT EXISTS "${CMAKE_BINARY_DIR}/Precompiled.cpp")
  file(WRITE "${CMAKE_BINARY_DIR}/Precompiled.cpp" "")
endif()
function(precompile name)
  cmake_parse_arguments(ARG "" "" "LINKS;OPTIONS;HEADERS" ${ARGN})
  add_library(${name} OBJECT "${CMAKE_BINARY_DIR}/Precompiled.cpp")
  target_link_libraries(${name} PRIVATE spdlog::spdlog Threads::Threads ${ARG_LINKS})
  target_compile_options(${name} PRIVATE ${ARG_OPTIONS})
  # Included by name, not by path, so that the generated header is identical in all checkouts and they share ccache
  # results.
  target_include_directories(${name} PRIVATE "${CMAKE_SOURCE_DIR}/src")
  target_precompile_headers(${name} PRIVATE <StandardLibrary.h> ${ARG_HEADERS})
endfunction()
# Compiles the tests' own code faster: without checks for undefined behaviour, and in debug builds without optimisation.
set(GAME_TEST_OPTIONS $<$<CONFIG:Debug>:-O0> -fno-sanitize=undefined)
precompile(precompiled)
find_program(GAME_PYTHON python3 REQUIRED)
file(GLOB_RECURSE files CONFIGURE_DEPENDS src/*.h src/*.cpp tests/*.h tests/*.cpp)
add_custom_command(OUTPUT names-checked DEPENDS tools/names.py ${files}
                   COMMENT "Checking the names of local functions"
                   COMMAND "${GAME_PYTHON}" "${CMAKE_SOURCE_DIR}/tools/names.py"
                   COMMAND ${CMAKE_COMMAND} -E touch names-checked VERBATIM)
add_custom_target(names DEPENDS names-checked)
add_dependencies(precompiled names)
precompile(precompiled_tests LINKS GTest::gtest OPTIONS ${GAME_TEST_OPTIONS} HEADERS <gmock/gmock.h>)

# Lists all .cpp files below the current folder, except in subfolders with their own CMakeLists.txt.
function(game_sources result)
  # Relative, because the project's path may contain special characters of regular expressions.
  file(GLOB_RECURSE sources RELATIVE "${CMAKE_CURRENT_SOURCE_DIR}" CONFIGURE_DEPENDS
       "${CMAKE_CURRENT_SOURCE_DIR}/*.cpp")
  file(GLOB_RECURSE inner RELATIVE "${CMAKE_CURRENT_SOURCE_DIR}" CONFIGURE_DEPENDS
       "${CMAKE_CURRENT_SOURCE_DIR}/*/CMakeLists.txt")
  foreach(list ${inner})
    get_filename_component(folder "${list}" DIRECTORY)
    list(FILTER sources EXCLUDE REGEX "^${folder}/")
  endforeach()
  set(${result} ${sources} PARENT_SCOPE)
endfunction()

# game_library(name [LINKS targets...] [PRIVATE_LINKS targets...] [ALONE pattern])
# Builds the current folder as a library. Its files may include only the linked libraries and their dependencies, which
# tests/house checks.
# ALONE: a regular expression for files that are never compiled together with others, since they need libraries that not
# all programs link. Files that create services are such files, too.
function(game_library name)
  cmake_parse_arguments(ARG "" "ALONE" "LINKS;PRIVATE_LINKS" ${ARGN})
  game_sources(sources)
  # A Main.cpp belongs to a program, which lists it explicitly.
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
  list(APPEND ARG_ALONE "[^/]*Services[.]cpp$")
  list(JOIN ARG_ALONE "|" alone)
  compile_together(${name} 20 "^(${alone})")
endfunction()

# Linked into each test program.
add_library(test_environment OBJECT tests/NoDesktop.cpp tests/OwnTemporaryFolder.cpp tests/SanitizerOptions.cpp)
target_compile_options(test_environment PRIVATE ${GAME_TEST_OPTIONS})

# Builds the test programs that also run under the thread sanitizer.
add_custom_target(thread_tests)

# game_test(name [CROSSES_THREADS] [THREADED filter IN files...] LINKS targets...)
# Builds the .cpp files below the current folder as one test program.
# CROSSES_THREADS: ./test also runs all tests under the thread sanitizer.
# THREADED: ./test also runs the tests that match the filter under the thread sanitizer. Builds with that sanitizer
# compile only the files after IN.
function(game_test name)
  cmake_parse_arguments(ARG "CROSSES_THREADS" "THREADED" "IN;LINKS" ${ARGN})
  if(ARG_THREADED AND GAME_SANITIZE MATCHES "thread")
    set(sources ${ARG_IN})
  else()
    game_sources(sources)
  endif()
  if(NOT sources)
    return()
  endif()
  add_executable(${name} ${sources})
  target_include_directories(${name} PRIVATE "${CMAKE_SOURCE_DIR}/tests")
  target_link_libraries(${name} PRIVATE test_environment ${ARG_LINKS} GTest::gmock GTest::gtest GTest::gtest_main)
  target_precompile_headers(${name} REUSE_FROM precompiled_tests)
  compile_together(${name} 12 "^$")
  # Tests run in the source folder. The path is relative, so that checkouts share ccache results.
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

# Lets a test program start the server: its path is GAME_SERVER.
function(uses_server name)
  # Relative, because tests run in the source folder and checkouts share ccache results.
  file(RELATIVE_PATH server "${CMAKE_SOURCE_DIR}" "${CMAKE_BINARY_DIR}/src/server/server")
  target_compile_definitions(${name} PRIVATE GAME_SERVER="${server}")
  add_dependencies(${name} server)
endfunction()
