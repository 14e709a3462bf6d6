// bench [WORD...] [--json] [--once]: measures the budgets and tells which are held; exits 1 if one is missed.
//
// Each word is an area or part of a case's name; only cases that fit all of them run: bench screens meals
#include <malloc.h>

#include <cstdio>
#include <nlohmann/json.hpp>

#include "tools/bench/bench.h"

static bool Fits(const BenchCase& one, const std::vector<std::string>& words) {
  return std::ranges::all_of(words, [&](const std::string& word) {
    return one.Area() == word || std::string_view(one.Name).find(word) != std::string_view::npos;
  });
}

int main(int count, char** arguments) {
  mallopt(M_TRIM_THRESHOLD, 256 << 20);  // as the game does: freed memory stays with the program
  mallopt(M_MMAP_THRESHOLD, 2 << 20);
  std::vector<std::string> words;
  bool asJson = false, once = false;
  for (int i = 1; i < count; ++i) {
    std::string argument = arguments[i];
    if (argument == "--json")
      asJson = true;
    else if (argument == "--once")
      once = true;
    else if (!argument.starts_with('-'))
      words.push_back(argument);
    else
      return std::fprintf(stderr, "usage: bench [WORD...] [--json] [--once]\n"), 2;
  }

  auto cases = BenchCase::All();
  std::erase_if(cases, [&](const BenchCase& one) { return !Fits(one, words); });
  if (cases.empty()) return std::fprintf(stderr, "bench: no case fits\n"), 2;
  std::stable_sort(cases.begin(), cases.end(), [](auto& a, auto& b) { return a.Area() < b.Area(); });
  auto list = nlohmann::ordered_json::array();
  bool allHeld = true;
  for (const BenchCase& each : cases) {
    Bench bench(each.Area(), each.Name, once);
    each.Run(bench);
    for (const BenchResult& result : bench.Results()) {
      allHeld &= result.Held();
      if (asJson) {
        list.push_back({{"area", result.Area},
                        {"case", result.Case},
                        {"measured", result.Measured},
                        {"budget", result.Budget},
                        {"unit", result.Unit},
                        {"held", result.Held()}});
      } else {
        std::printf("%-10s %-50s %10.3g of %6g %-8s %s\n", result.Area.c_str(), result.Case.c_str(), result.Measured,
                    result.Budget, result.Unit.c_str(),
                    once            ? "ran"
                    : result.Held() ? "held"
                                    : "MISSED");
        std::fflush(stdout);
      }
    }
  }
  if (asJson) std::puts(list.dump(2).c_str());
  return once || allHeld ? 0 : 1;
}
