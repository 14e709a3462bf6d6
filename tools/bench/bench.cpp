#include "tools/bench/bench.h"

#include <cstdlib>
#include <filesystem>
#include <new>

static thread_local int64_t s_allocations;
int64_t AllocationCount() { return s_allocations; }

void* operator new(size_t size) {
  ++s_allocations;
  if (void* memory = std::malloc(size)) return memory;
  throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, size_t) noexcept { std::free(memory); }

void Bench::Report(double measured, double budget, const std::string& unit) {
  _results.push_back({_area, _case, unit, measured, budget});
}

std::vector<BenchCase>& BenchCase::All() {
  static std::vector<BenchCase> s_all;
  return s_all;
}

std::string BenchCase::Area() const { return std::filesystem::path(File).parent_path().filename(); }
