# module([USES library...] [ONLY_TESTS] [SEPARATE file...] [SANITIZED])
#
# Makes the folder with this CMakeLists.txt a part of its layer (engine, game, ...):
#   *.cpp        the module itself, an object library, so that types that register themselves are never dropped
#   *_test.cpp   go into the layer's test program (engine_test, game_test, ...)
#   *_fuzz.cpp   go into sanitized_test, which gives damaged bytes to what they register
#   *_bench.cpp  go into bench
#   *_compile.cpp  go into the asset compiler
# USES names libraries of cmake/libraries.cmake. Modules of the same or a lower layer need no mention.
# ONLY_TESTS: helpers that test programs and bench link, and the game does not.
# SANITIZED: its tests go into sanitized_test, while most of tests/ plays the game as it is released.
# SEPARATE: compiled by themselves, for headers of their libraries use names of ours.
function(module)
  cmake_parse_arguments(PARSE_ARGV 0 arg "ONLY_TESTS;SANITIZED" "" "USES;SEPARATE")
  file(RELATIVE_PATH folder ${PROJECT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(REGEX MATCH "^[^/]+" layer ${folder})
  string(REGEX MATCH "^[^/]+/[^/]+" subsystem ${folder})
  string(REPLACE "/" "_" name ${subsystem})

  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  foreach(kind test fuzz bench compile)
    set(special ${sources})
    list(FILTER special INCLUDE REGEX "_${kind}\\.cpp$")
    list(FILTER sources EXCLUDE REGEX "_${kind}\\.cpp$")
    set(program ${layer}_test)
    if(kind STREQUAL fuzz OR (kind STREQUAL test AND arg_SANITIZED))
      set(program sanitized_test)
    elseif(NOT kind STREQUAL test)
      set(program ${kind})
    endif()
    set_property(GLOBAL APPEND PROPERTY ${program}_sources ${special})  # the program comes later
  endforeach()

  if(NOT TARGET ${name})
    add_library(${name} OBJECT ${PROJECT_BINARY_DIR}/precompiled.cpp)  # some have only tests or headers
    target_precompile_headers(${name} REUSE_FROM precompiled)
    if(layer STREQUAL engine)
      target_link_libraries(${name} PUBLIC house)
    else()  # with what tools write before game/ is compiled
      target_link_libraries(${name} PRIVATE compiled_quickly PUBLIC house generated)
    endif()
    if(arg_ONLY_TESTS)
      set_property(GLOBAL APPEND PROPERTY ${layer}_test_modules ${name})
    else()
      set_property(GLOBAL APPEND PROPERTY ${layer}_modules ${name})
    endif()
  endif()
  list(TRANSFORM arg_SEPARATE PREPEND ${CMAKE_CURRENT_SOURCE_DIR}/)
  list(REMOVE_ITEM sources ${arg_SEPARATE} "")
  target_sources(${name} PRIVATE ${arg_SEPARATE})
  compile(${name} ${sources})
  target_link_libraries(${name} PUBLIC ${arg_USES})
endfunction()

# compile(TARGET FILE...)
#
# The release compiles the files of a subsystem together, for headers take most of a compiler's time: in three parts, by their
# first letters, so that a new file joins some others and moves none. What files name for themselves must therefore differ there.
# CMake's own unity builds would name the files in full: no checkout could use what the compiler's cache has from another.
# The other presets compile each file by itself.
function(compile name)
  if(NOT CMAKE_BUILD_TYPE STREQUAL Release)
    target_sources(${name} PRIVATE ${ARGN})
    return()
  endif()
  string(REPLACE "${PROJECT_SOURCE_DIR}/" "" files "${ARGN}")
  foreach(letters a-e f-o ^a-o/)
    set(some ${files})
    list(FILTER some INCLUDE REGEX "/[${letters}][^/]*$")
    list(TRANSFORM some REPLACE ".+" "#include \"\\0\"\n")
    string(MAKE_C_IDENTIFIER "${letters}" part)
    get_target_property(others ${name} ${part})
    if(some AND NOT others)
      set(file ${PROJECT_BINARY_DIR}/together/${name}_${part}.cpp)
      file(GENERATE OUTPUT ${file} CONTENT $<JOIN:$<TARGET_PROPERTY:${name},${part}>,>)
      target_sources(${name} PRIVATE ${file})
    endif()
    set_property(TARGET ${name} APPEND PROPERTY ${part} ${some})
  endforeach()
endfunction()

# program(NAME [SOURCES file...] LAYERS engine game [USES library...] [WITH_TEST_MODULES] [PRECOMPILED target])
#
# A program linked from whole layers, put at the top of the build folder.
function(program name)
  cmake_parse_arguments(PARSE_ARGV 1 arg "WITH_TEST_MODULES" "PRECOMPILED" "SOURCES;LAYERS;USES")
  if(NOT arg_PRECOMPILED)
    set(arg_PRECOMPILED precompiled)
  endif()
  get_property(sources GLOBAL PROPERTY ${name}_sources)  # of modules
  add_executable(${name} ${arg_SOURCES} ${sources})
  set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR} ENABLE_EXPORTS ON)
  target_link_libraries(${name} PRIVATE house ${arg_USES})
  target_precompile_headers(${name} REUSE_FROM ${arg_PRECOMPILED})
  foreach(layer ${arg_LAYERS})
    get_property(modules GLOBAL PROPERTY ${layer}_modules)
    target_link_libraries(${name} PRIVATE ${modules})
    if(arg_WITH_TEST_MODULES)
      get_property(modules GLOBAL PROPERTY ${layer}_test_modules)
      target_link_libraries(${name} PRIVATE ${modules})
    endif()
  endforeach()
endfunction()

# test_program(NAME SHARDS n LAYERS engine ... [RELEASED]): all *_test.cpp of a layer, as NAME_test.
#
# ctest runs them in so many processes, each with its share of the tests: one for each suite would spend most of its time
# on starting and on looking for leaks. RELEASED: see cmake/released.cmake.
function(test_program name)
  cmake_parse_arguments(PARSE_ARGV 1 arg "RELEASED" "SHARDS" "LAYERS")
  if(arg_RELEASED)
    set(command ${released}/${name}_test)
    set(properties ${as_released})
  else()
    set(command ${PROJECT_SOURCE_DIR}/tools/leak_checked ${PROJECT_BINARY_DIR}/${name}_test)
  endif()
  if(NOT arg_RELEASED OR released STREQUAL PROJECT_BINARY_DIR)
    program(${name}_test LAYERS ${arg_LAYERS} USES compiled_quickly GTest::gmock GTest::gtest_main
            WITH_TEST_MODULES PRECOMPILED precompiled_for_tests)
  endif()
  foreach(shard RANGE 1 ${arg_SHARDS})
    math(EXPR index "${shard} - 1")
    set(test ${name}_test.${shard})
    add_test(NAME ${test} COMMAND ${command} --gtest_brief=1 WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
    set_tests_properties(${test} PROPERTIES TIMEOUT 3000 COST 100 ${properties})
    set_property(TEST ${test} APPEND PROPERTY ENVIRONMENT GTEST_TOTAL_SHARDS=${arg_SHARDS} GTEST_SHARD_INDEX=${index})
  endforeach()
endfunction()
