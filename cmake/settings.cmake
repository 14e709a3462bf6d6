# cmake -D from=FILE -D to=FILE -D source=FOLDER -P settings.cmake: the builder's settings, as the game reads them.
# Grown-ups who ask for help read out how many commits are in the build. Where the history is missing or cut short,
# there is no such number.
file(READ ${from} settings)
if(NOT settings MATCHES "(^|\n)app_revision *=")
  set(git git --git-dir=${source}/.git)
  execute_process(COMMAND ${git} rev-parse --is-shallow-repository OUTPUT_VARIABLE is_cut_short ERROR_QUIET)
  execute_process(COMMAND ${git} rev-list --count HEAD OUTPUT_VARIABLE commits ERROR_QUIET)
  if(is_cut_short MATCHES "false" AND commits)
    string(APPEND settings "\napp_revision = ${commits}")
  endif()
endif()
set(known "")
if(EXISTS ${to})
  file(READ ${to} known)
endif()
if(NOT known STREQUAL settings)
  file(WRITE ${to} "${settings}")
endif()
