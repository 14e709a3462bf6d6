# Tests that play the whole game take a quarter of the time without sanitizers. So the check preset runs most of them with the
# programs of the release preset, which ctest builds first. What plays wildly, kills the game or brings bytes from outside
# keeps the sanitizers.
#
#   add_test(NAME play.road COMMAND ${released}/dollhouse ...)
#   set_tests_properties(play.road PROPERTIES ${as_released})
set(released ${PROJECT_BINARY_DIR})
if(CMAKE_BUILD_TYPE STREQUAL "Check")
  set(released ${PROJECT_SOURCE_DIR}/build/release)
  add_test(NAME released COMMAND ${PROJECT_SOURCE_DIR}/tools/build release dollhouse asset_compiler_test tests_test
                                 test-servers)
  set_tests_properties(released PROPERTIES FIXTURES_SETUP released COST 1000 PROCESSORS 1000)  # all that there are
endif()
# Without a leak checker they may keep the driver's shaders (CMakePresets.json), and need two thirds of the time.
set(as_released FIXTURES_REQUIRED released ENVIRONMENT MESA_SHADER_CACHE_DISABLE=false)
