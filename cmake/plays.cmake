# play(SCRIPT [WITH PROGRAM]): the tests that play a script. PROGRAM starts the game of the build folder that it is given.
#
# A script is played headless, in the released game. Its first line may say more:
#
#   #: sanitized rate=30 rate=144
#
#   sanitized  not in the released game but with sanitizers: what plays wildly, or reads what comes from outside
#   rate=N     also at N frames a second
#   timed=N    the same, while frames last as long as they do; tests/play/by_the_clock plays all scripts so
#   window     also in a window that nobody sees, where frames last as long as they do
#   parts      also with pictures compared: as all of each is drawn, and as only what has changed is
#
# Each test has a folder for its pictures: two that write the same picture at once would take it from each other.
set(pictures ${PROJECT_BINARY_DIR}/pictures)
# What goes by the clock would play its sounds aloud, and by the pace of a card that only some machines have.
set(silent SDL_AUDIODRIVER=none)

function(play script)
  cmake_parse_arguments(PARSE_ARGV 1 arg "" "WITH" "")
  cmake_path(GET script STEM name)
  set(game ${released}/dollhouse)
  set(sanitized_game ${PROJECT_SOURCE_DIR}/tools/leak_checked ${PROJECT_BINARY_DIR}/dollhouse)
  if(arg_WITH)
    set(game ${arg_WITH} ${released})
    set(sanitized_game ${arg_WITH} ${PROJECT_BINARY_DIR})
  endif()

  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${script})
  file(STRINGS ${script} words LIMIT_COUNT 1)
  if(NOT words MATCHES "^#:")
    set(words "")
  endif()
  string(REGEX REPLACE "^#:" "" words "${words}")
  separate_arguments(words)

  if(sanitized IN_LIST words)
    add_test(NAME play.${name} COMMAND ${sanitized_game} --headless --play ${script} --out ${pictures}/play.${name})
    set_tests_properties(play.${name} PROPERTIES COST 50)
  else()
    add_test(NAME play.${name} COMMAND ${game} --headless --play ${script} --out ${pictures}/play.${name})
    set_tests_properties(play.${name} PROPERTIES ${as_released})
  endif()
  list(REMOVE_ITEM words sanitized)
  foreach(word ${words})
    if(word MATCHES "^rate=([0-9]+)$")
      set(test play.${name}_at_${CMAKE_MATCH_1})
      add_test(NAME ${test}
               COMMAND ${game} --headless --rate ${CMAKE_MATCH_1} --play ${script} --out ${pictures}/${test})
      set_tests_properties(${test} PROPERTIES ${as_released})
    elseif(word MATCHES "^timed=([0-9]+)$")
      set(test play.${name}_timed_at_${CMAKE_MATCH_1})
      add_test(NAME ${test}
               COMMAND ${game} --headless --timed --rate ${CMAKE_MATCH_1} --play ${script} --out ${pictures}/${test})
      set_tests_properties(${test} PROPERTIES COST 50 ${as_released})
      set_property(TEST ${test} APPEND PROPERTY ENVIRONMENT ${silent})
    elseif(word STREQUAL window)
      add_test(NAME play.${name}_by_the_clock
               COMMAND ${game} --size 1280x720 --play ${script} --out ${pictures}/play.${name}_by_the_clock)
      set_tests_properties(play.${name}_by_the_clock PROPERTIES FIXTURES_REQUIRED released PROCESSORS 2 COST 400
                                                                ENVIRONMENT "SDL_VIDEODRIVER=offscreen;LP_NUM_THREADS=2;${silent}")
    elseif(word STREQUAL parts)
      compare_pictures(${script})
    else()
      message(FATAL_ERROR "${script}: \"${word}\" does not say how a play is run; cmake/plays.cmake has the words.")
    endif()
  endforeach()
endfunction()

# compare_pictures(SCRIPT): the same pictures, whether all of them is drawn or only what has changed.
function(compare_pictures script)
  cmake_path(GET script STEM name)
  add_test(NAME picture.${name} COMMAND ${released}/dollhouse --headless --set checked_pictures=1
                                        --play ${script} --out ${pictures}/picture.${name})
  set_tests_properties(picture.${name} PROPERTIES FAIL_REGULAR_EXPRESSION "drawn in parts differs" COST 200 ${as_released})
endfunction()
