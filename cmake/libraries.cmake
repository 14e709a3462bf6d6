# Every outside library once, under the short name that modules write after USES.
find_package(Threads REQUIRED)
find_program(PKG_CONFIG pkg-config REQUIRED)

# library(NAME PACKAGES...): an interface target for one or more pkg-config packages. CMake's own module for it starts
# pkg-config twenty times for each, which is most of the time that configuring takes.
function(library name)
  execute_process(COMMAND ${PKG_CONFIG} --cflags --libs ${ARGN} OUTPUT_VARIABLE flags COMMAND_ERROR_IS_FATAL ANY)
  separate_arguments(flags UNIX_COMMAND "${flags}")
  list(REMOVE_ITEM flags -D_REENTRANT)  # forbids precompiled headers
  add_library(${name} INTERFACE)
  foreach(flag ${flags})
    string(SUBSTRING ${flag} 2 -1 value)
    if(flag MATCHES "^-I")
      target_include_directories(${name} SYSTEM INTERFACE ${value})
    elseif(flag MATCHES "^-D")
      target_compile_definitions(${name} INTERFACE ${value})
    else()
      target_link_libraries(${name} INTERFACE ${flag})
    endif()
  endforeach()
endfunction()

library(sdl sdl2)
library(x11 x11)
library(epoxy epoxy egl)
library(freetype freetype2)
library(harfbuzz harfbuzz harfbuzz-icu)
library(icu icu-uc icu-i18n)
library(png libpng)
library(jpeg libturbojpeg)
library(vorbis vorbisfile)
library(curl libcurl)
library(openssl libcrypto)
library(pugixml pugixml)
library(archive libarchive)
library(zlib zlib)
library(deflate libdeflate)
library(imgui imgui)
library(gltf tinygltf)
library(httplib cpp-httplib openssl)

# Header-only libraries.
add_library(glm INTERFACE)
target_compile_definitions(glm INTERFACE GLM_FORCE_CTOR_INIT GLM_ENABLE_EXPERIMENTAL)
add_library(json INTERFACE)
add_library(msgpack INTERFACE)
target_compile_definitions(msgpack INTERFACE MSGPACK_NO_BOOST)

# Bullet's collision half, with doubles.
add_library(bullet INTERFACE)
target_include_directories(bullet SYSTEM INTERFACE /usr/include/bullet)
target_compile_definitions(bullet INTERFACE BT_USE_DOUBLE_PRECISION)
target_link_libraries(bullet INTERFACE BulletCollision-float64 LinearMath-float64)

# Has no pkg-config file.
add_library(meshoptimizer INTERFACE)
target_link_libraries(meshoptimizer INTERFACE libmeshoptimizer.so)

find_package(GTest REQUIRED)
