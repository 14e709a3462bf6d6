#include "tools/bench/bench.h"

#include <filesystem>

void Bench::Report(double measured, double budget, const std::string& unit) {
  _results.push_back({_area, _case, unit, measured, budget});
}

std::vector<BenchCase>& BenchCase::All() {
  static std::vector<BenchCase> s_all;
  return s_all;
}

std::string BenchCase::Area() const { return std::filesystem::path(File).parent_path().filename(); }
