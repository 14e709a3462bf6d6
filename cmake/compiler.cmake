# Language, warnings, compiler cache, linker and precompiled headers: what every target shares.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

# The build types of CMakePresets.json. Line numbers are all that is kept for a debugger (the debug preset has the rest),
# and what the address sanitizer notices anyway is not checked twice: builds take a quarter of the time.
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1 -DNDEBUG")
set(CMAKE_CXX_FLAGS_CHECK "-Og -g1 -D_GLIBCXX_ASSERTIONS -fno-omit-frame-pointer -fsanitize=address,undefined \
-fno-sanitize=null,alignment,object-size,vptr,pointer-overflow,nonnull-attribute,returns-nonnull-attribute \
-fno-sanitize-recover=undefined")

find_program(CCACHE ccache)
if(CCACHE)
  # Shared by all checkouts, and what is built stays known when this folder is moved. Precompiled headers need the
  # sloppiness, and are too large to be read anew for each file (INODECACHE). After a change of these or of the flags, a
  # folder that was built before shares only once its build/ is deleted.
  set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1
      CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_INODECACHE=1 ${CCACHE})
endif()

# Each library that a program loads costs every test some milliseconds.
add_link_options(-Wl,--as-needed)

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# `house` carries the include folders: engine headers are "object/object.h", the game's "game/items/item.h".
add_library(house INTERFACE)
target_include_directories(house INTERFACE ${PROJECT_SOURCE_DIR}/engine ${PROJECT_SOURCE_DIR})
target_link_libraries(house INTERFACE glm Threads::Threads)
target_compile_definitions(house INTERFACE $<$<CONFIG:Debug>:DEVELOPMENT>)  # shortcuts for whoever works on the game
target_compile_options(house INTERFACE
  -Wall -Wextra $<$<NOT:$<CONFIG:Release>>:-Wshadow>  # there, files are compiled together (module.cmake)
  -Wnon-virtual-dtor -Woverloaded-virtual -Wsuggest-override -Wduplicated-cond -Werror
  -Wno-unused-parameter -Wno-missing-field-initializers
  # GCC 12 finds these by guessing at data flow, mostly wrongly with coroutines and sanitizers, which find the true ones.
  -Wno-maybe-uninitialized -Wno-restrict -Wno-array-bounds -Wno-stringop-overflow -Wno-stringop-overread
  -Wno-dangling-pointer -Wno-mismatched-new-delete -Wno-free-nonheap-object
  # Files that are compiled together need much memory, and the compiler would tidy it all the time: below a gigabyte it does not.
  $<$<CONFIG:Release>:--param=ggc-min-heapsize=1000000>)

# For all outside engine/, whose release is compiled an eighth faster with this. Benchmarks tell no difference but in the
# `optimised` modules.
set(optimised game_core game_interaction game_scene game_serialization)
add_library(compiled_quickly INTERFACE)
target_compile_options(compiled_quickly INTERFACE
  $<$<AND:$<CONFIG:Release>,$<NOT:$<IN_LIST:$<TARGET_PROPERTY:NAME>,${optimised}>>>:-O1>)

# Headers that nearly every file needs, compiled once: one set for all modules, one with GoogleTest for tests. Inline
# functions of theirs are worked out anew in every file, so what only some need (filesystem, chrono, thread) costs more
# here than it spares; so do the engine's own headers.
file(CONFIGURE OUTPUT precompiled.cpp CONTENT "")
set(common_headers <algorithm> <any> <array> <atomic> <coroutine> <cstring> <deque> <functional> <map> <memory>
    <optional> <set> <span> <stdexcept> <string> <string_view> <typeindex> <unordered_map> <utility> <variant> <vector>
    <glm/glm.hpp> <glm/gtc/quaternion.hpp>)
add_library(precompiled OBJECT ${PROJECT_BINARY_DIR}/precompiled.cpp)
target_link_libraries(precompiled PRIVATE house)
target_precompile_headers(precompiled PRIVATE ${common_headers})
add_library(precompiled_for_tests OBJECT ${PROJECT_BINARY_DIR}/precompiled.cpp)
target_link_libraries(precompiled_for_tests PRIVATE house GTest::gmock)
target_precompile_headers(precompiled_for_tests PRIVATE ${common_headers} <gmock/gmock.h> <gtest/gtest.h>)
