// For compilers (compiler.cmake): what they take from the system in large pieces comes in huge pages, where it has
// some. GCC takes most of its memory past malloc, for which CMakePresets.json asks for them.
#include <sys/mman.h>
#include <sys/syscall.h>
#include <unistd.h>

extern "C" void* mmap(void* at, size_t size, int protection, int flags, int file, off_t offset) noexcept {
  void* const got = reinterpret_cast<void*>(syscall(SYS_mmap, at, size, protection, flags, file, offset));
  if (flags & MAP_ANONYMOUS && size >= 1 << 20 && got != MAP_FAILED) madvise(got, size, MADV_HUGEPAGE);
  return got;
}
