# module([USES library...] [ONLY_TESTS] [SEPARATE] [SANITIZED])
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
# SEPARATE: its files are compiled one by one, for headers of its libraries use names of ours.
#
# Files are compiled ten at a time, since headers take most of a compiler's time: those of an engine's folder, and those of
# a whole subsystem of the game, whose folders are small. Names in their anonymous namespaces must differ there. The debug
# preset compiles each by itself and so notices an include that a file forgot.
function(module)
  cmake_parse_arguments(PARSE_ARGV 0 arg "ONLY_TESTS;SANITIZED;SEPARATE" "" "USES")
  file(RELATIVE_PATH folder ${PROJECT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(REGEX MATCH "^[^/]+" layer ${folder})
  string(REGEX MATCH "^[^/]+/[^/]+" subsystem ${folder})
  string(REPLACE "/" "_" name ${subsystem})

  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  foreach(kind test fuzz bench compile)
    set(special ${sources})
    list(FILTER special INCLUDE REGEX "_${kind}\\.cpp$")
    list(FILTER sources EXCLUDE REGEX "_${kind}\\.cpp$")
    if(kind STREQUAL test AND arg_SANITIZED)
      set_property(GLOBAL APPEND PROPERTY sanitized_test ${special})
    else()
      set_property(GLOBAL APPEND PROPERTY ${layer}_${kind} ${special})
    endif()
  endforeach()

  if(NOT TARGET ${name})
    add_library(${name} OBJECT)
    target_precompile_headers(${name} REUSE_FROM precompiled)
    target_link_libraries(${name} PUBLIC house)
    if(NOT layer STREQUAL engine)  # what tools write before game/ is compiled
      target_link_libraries(${name} PUBLIC generated)
    endif()
    if(arg_ONLY_TESTS)
      set_property(GLOBAL APPEND PROPERTY ${layer}_test_modules ${name})
    else()
      set_property(GLOBAL APPEND PROPERTY ${layer}_modules ${name})
    endif()
  endif()
  target_link_libraries(${name} PUBLIC ${arg_USES})
  if(arg_SEPARATE OR CMAKE_BUILD_TYPE STREQUAL Debug)
    target_sources(${name} PRIVATE ${sources})
  else()
    set_property(GLOBAL APPEND PROPERTY compiled_together ${name})
    set_property(GLOBAL APPEND PROPERTY ${name}_sources ${sources})
  endif()
endfunction()

# After the last module: hands their files to the compiler, ten by ten. Paths are relative, so that checkouts share the
# compiler's cache, which CMake's own unity builds do not. Files that know components are kept apart from the others, which
# a change of that much-used header then leaves alone.
function(compile_together)
  get_property(modules GLOBAL PROPERTY compiled_together)
  list(REMOVE_DUPLICATES modules)
  execute_process(COMMAND ${PROJECT_SOURCE_DIR}/cmake/includers.py scene/component.h
                  WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} OUTPUT_VARIABLE includers COMMAND_ERROR_IS_FATAL ANY)
  foreach(name ${modules})
    get_property(plain GLOBAL PROPERTY ${name}_sources)
    if(NOT plain)  # only tests or headers
      target_sources(${name} PRIVATE ${PROJECT_BINARY_DIR}/precompiled.cpp)
    endif()
    list(TRANSFORM plain REPLACE "^${PROJECT_SOURCE_DIR}/" "")
    set(with_components ${plain})
    list(REMOVE_ITEM plain ${includers})
    list(REMOVE_ITEM with_components ${plain} "")
    foreach(group plain with_components)
      list(LENGTH ${group} count)
      set(begin 0)
      while(begin LESS count)
        list(SUBLIST ${group} ${begin} 10 batch)
        set(together ${PROJECT_BINARY_DIR}/together/${name}_${group}_${begin}.cpp)
        list(TRANSFORM batch REPLACE "(.+)" "#include \"\\1\"\n")
        string(CONCAT includes ${batch})
        file(CONFIGURE OUTPUT ${together} CONTENT "${includes}" @ONLY)
        target_sources(${name} PRIVATE ${together})
        math(EXPR begin "${begin} + 10")
      endwhile()
    endforeach()
  endforeach()
endfunction()

# program(NAME SOURCES file... LAYERS engine game [USES library...] [WITH_TEST_MODULES] [PRECOMPILED target])
#
# A program linked from whole layers, put at the top of the build folder.
function(program name)
  cmake_parse_arguments(PARSE_ARGV 1 arg "WITH_TEST_MODULES" "PRECOMPILED" "SOURCES;LAYERS;USES")
  if(NOT arg_PRECOMPILED)
    set(arg_PRECOMPILED precompiled)
  endif()
  add_executable(${name} ${arg_SOURCES})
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

# batches(RESULT NAME FILE...): the files, or what includes them a few at a time. Tests are many, and headers take more than
# half of the time that each needs by itself.
function(batches result name)
  if(CMAKE_BUILD_TYPE STREQUAL Debug)
    set(${result} ${ARGN} PARENT_SCOPE)
    return()
  endif()
  list(TRANSFORM ARGN REPLACE "^${PROJECT_SOURCE_DIR}/" "")
  execute_process(COMMAND ${PROJECT_SOURCE_DIR}/cmake/batches.py ${PROJECT_BINARY_DIR}/together/${name} ${ARGN}
                  WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} OUTPUT_VARIABLE written COMMAND_ERROR_IS_FATAL ANY)
  set_source_files_properties(${written} PROPERTIES COMPILE_OPTIONS
                              "-Wno-subobject-linkage;-Wno-shadow")  # what is one file's own looks like everybody's
  set(${result} ${written} PARENT_SCOPE)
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
    get_property(sources GLOBAL PROPERTY ${name}_test)
    batches(sources ${name}_test ${sources})
    program(${name}_test SOURCES ${sources} LAYERS ${arg_LAYERS} USES GTest::gmock GTest::gtest_main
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
