# Every outside library once, under the short name that modules write after USES.
find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)

# library(NAME PACKAGES...): an interface target for one or more pkg-config packages.
function(library name)
  pkg_check_modules(${name}_found REQUIRED QUIET IMPORTED_TARGET ${ARGN})
  add_library(${name} INTERFACE)
  target_link_libraries(${name} INTERFACE PkgConfig::${name}_found)
endfunction()

library(sdl sdl2)
set_property(TARGET PkgConfig::sdl_found PROPERTY INTERFACE_COMPILE_OPTIONS)  # -D_REENTRANT forbids precompiled headers
library(x11 x11)
library(epoxy epoxy egl)
library(freetype freetype2)
library(harfbuzz harfbuzz harfbuzz-icu)
library(icu icu-uc icu-i18n)
library(png libpng)
library(jpeg libturbojpeg)
library(ffmpeg libavformat libavcodec libswresample libswscale libavutil)
library(curl libcurl)
library(openssl libcrypto)
library(pugixml pugixml)
library(archive libarchive)
library(zlib zlib)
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
