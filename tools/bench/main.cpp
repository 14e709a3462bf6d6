// bench [WORD...] [--json] [--once]: measures the budgets and tells which are held; exits 1 if one is missed.
//
// Each word is an area or part of a case's name; only cases that fit all of them run: bench screens meals
//
// Each case is measured in a process of its own, as the game has one. So a whole run tells what the case tells alone:
// no heap, cache or graphics driver that others have filled helps it or stands in its way.
#include <malloc.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <nlohmann/json.hpp>

#include "object/error.h"
#include "tools/bench/bench.h"

using Json = nlohmann::ordered_json;

namespace {
bool Fits(const BenchCase& one, const std::vector<std::string>& words) {
  return std::ranges::all_of(words, [&](const std::string& word) {
    return one.Area() == word || std::string_view(one.Name).find(word) != std::string_view::npos;
  });
}

Json Measure(const BenchCase& one, bool once) {
  Bench bench(one.Area(), one.Name, once);
  one.Run(bench);
  Json list = Json::array();
  for (const BenchResult& result : bench.Results())
    list.push_back({{"area", result.Area},
                    {"case", result.Case},
                    {"measured", result.Measured},
                    {"budget", result.Budget},
                    {"unit", result.Unit},
                    {"held", result.Held()}});
  return list;
}

// Through a file that only the two processes know. Null if the case has failed; it has said why.
Json MeasureApart(const BenchCase& one) {
  FILE* file = std::tmpfile();
  const pid_t child = file ? fork() : -1;
  if (child < 0) throw IoError("There is no place to measure in");
  if (child == 0) {
    std::fputs(Measure(one, false).dump().c_str(), file);
    std::exit(0);
  }
  int status = 0;
  waitpid(child, &status, 0);
  std::rewind(file);
  const Json results = status == 0 ? Json::parse(file) : Json();
  std::fclose(file);
  return results;
}

void Print(const Json& result, bool once) {
  std::printf("%-10s %-50s %10.3g of %6g %-8s %s\n", result["area"].get_ref<const std::string&>().c_str(),
              result["case"].get_ref<const std::string&>().c_str(), result["measured"].get<double>(),
              result["budget"].get<double>(), result["unit"].get_ref<const std::string&>().c_str(),
              once             ? "ran"
              : result["held"] ? "held"
                               : "MISSED");
}
}  // namespace

int main(int count, char** arguments) {
  mallopt(M_ARENA_MAX, 1);  // as the game does, or the heap grows in another way
  mallopt(M_TRIM_THRESHOLD, 256 << 20);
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
  Json all = Json::array();
  bool allRan = true, allHeld = true;
  for (const BenchCase& each : cases) {
    const Json results = once ? Measure(each, true) : MeasureApart(each);  // what runs once has no figures to spoil
    if (results.is_null()) std::fprintf(stderr, "%-10s %-50s FAILED\n", each.Area().c_str(), each.Name);
    allRan &= !results.is_null();
    for (const Json& result : results) {
      allHeld &= result["held"].get<bool>();
      if (!asJson) Print(result, once);
      all.push_back(result);
    }
    std::fflush(stdout);  // before the next process takes a copy of what waits to be printed
  }
  if (asJson) std::puts(all.dump(2).c_str());
  return allRan && (once || allHeld) ? 0 : 1;
}
