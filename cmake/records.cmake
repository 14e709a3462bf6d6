# records(SCHEMA): the calling folder gets what tools/formatter_generator writes for a schema of saved records:
# FOLDER/records.h, for everybody, and the formatters. A clean build fails without the tool.
add_library(generated INTERFACE)
target_include_directories(generated INTERFACE ${PROJECT_BINARY_DIR}/generated)

function(records schema)
  file(RELATIVE_PATH folder ${PROJECT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(REPLACE "/" "_" name ${folder})
  set(target ${PROJECT_BINARY_DIR}/generated/${folder})
  add_custom_command(
    OUTPUT ${target}/records.h ${target}/formatters.cpp
    COMMAND formatter_generator ${folder}/${schema} ${target}
    DEPENDS formatter_generator ${CMAKE_CURRENT_SOURCE_DIR}/${schema}
    WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} COMMENT "Formatters of ${folder}/${schema}")
  add_custom_target(${name}_records DEPENDS ${target}/records.h ${target}/formatters.cpp)
  add_dependencies(generated ${name}_records)
  target_sources(${name} PRIVATE ${target}/formatters.cpp)
endfunction()
