# records(SCHEMA): the calling folder gets what tools/formatter_generator writes for a schema of saved records:
# FOLDER/records.h, for everybody, and a header and the formatters for each module. A clean build fails without the tool.
add_library(generated INTERFACE)
target_include_directories(generated INTERFACE ${PROJECT_BINARY_DIR}/generated)

function(records schema)
  file(RELATIVE_PATH folder ${PROJECT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(REPLACE "/" "_" name ${folder})
  set(target ${PROJECT_BINARY_DIR}/generated/${folder})

  # A new module is a new file: the build looks here again when the schema changes.
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${schema})
  file(STRINGS ${schema} modules REGEX "\"module\":")
  list(TRANSFORM modules REPLACE ".*\"module\": *\"([^\"]*)\".*" "\\1")
  list(REMOVE_DUPLICATES modules)
  set(headers ${target}/records.h)
  set(formatters)
  foreach(module ${modules})
    string(REGEX REPLACE "^[^.]*\\.(.+)" "\\1" module ${module})
    string(REPLACE "." "_" module ${module})
    string(TOLOWER ${module} module)
    list(APPEND headers ${target}/records/${module}.h)
    list(APPEND formatters ${target}/records/${module}.cpp)
  endforeach()

  add_custom_command(
    OUTPUT ${headers} ${formatters}
    COMMAND formatter_generator ${folder}/${schema} ${target}
    DEPENDS formatter_generator ${CMAKE_CURRENT_SOURCE_DIR}/${schema}
    WORKING_DIRECTORY ${PROJECT_SOURCE_DIR} COMMENT "Formatters of ${folder}/${schema}" VERBATIM)
  add_custom_target(${name}_records DEPENDS ${headers} ${formatters})
  add_dependencies(generated ${name}_records)

  target_sources(${name} PRIVATE ${formatters})
endfunction()
