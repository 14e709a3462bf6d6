#include "data/ffmpeg.h"

#include <dlfcn.h>

#include <array>
#include <string>

#include "object/error.h"

#define TEXT_OF(number) #number
#define FILE_OF(library, version) "lib" library ".so." TEXT_OF(version)

void* detail::FindInFfmpeg(const char* function) {
  static const std::array s_libraries = {
      dlopen(FILE_OF("avformat", LIBAVFORMAT_VERSION_MAJOR), RTLD_LAZY),  // with all but
      dlopen(FILE_OF("swscale", LIBSWSCALE_VERSION_MAJOR), RTLD_LAZY)};   // this one
  for (void* const library : s_libraries)
    if (void* const found = library ? dlsym(library, function) : nullptr) return found;
  throw NotSupportedError(std::string("This system cannot play films: it has no ") + function);
}
