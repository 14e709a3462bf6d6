# suites(PROGRAM FOLDER): tells ctest each suite of a GoogleTest program, when ctest starts.
#
# A process for each suite and not for each test, because with sanitizers a process costs far more than most tests.
# The longest begin first, also before any run has told ctest which they are: else the last of them runs alone at the end.
function(suites program folder)
  get_filename_component(layer ${program} NAME)
  execute_process(COMMAND ${program} --gtest_list_tests OUTPUT_VARIABLE listing RESULT_VARIABLE failed)
  if(failed)
    add_test(${layer} ${program})  # fails, and says why
    return()
  endif()
  string(REGEX MATCHALL "\n[^ \n]+\\.( |\n)" suites "\n${listing}")
  foreach(suite ${suites})
    string(REGEX REPLACE "[ \n]|\\.( |\n)$" "" suite ${suite})
    add_test(${layer}.${suite} ${folder}/tools/leak_checked ${program} --gtest_brief=1 --gtest_filter=${suite}.*)
    set_tests_properties(${layer}.${suite} PROPERTIES WORKING_DIRECTORY ${folder} TIMEOUT 600)
    if(suite MATCHES "^(Hands|RandomHands|TrayPlaces|Company|GrownUps)$")
      set_tests_properties(${layer}.${suite} PROPERTIES COST 100)
    endif()
  endforeach()
endfunction()
