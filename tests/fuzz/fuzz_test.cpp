// Whatever reads bytes from outside gets damaged ones: it answers with an error or with nothing, and takes no more
// memory than they could need. FUZZ_SECONDS=60 looks longer, from another start each time.
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <optional>
#include <random>

#include "data/fuzz_fixture.h"
#include "loop/session.h"
#include "object/error.h"

#ifdef __SANITIZE_ADDRESS__  // the compiler brings the function, but not its header
// Declared by hand with the signature of the sanitizer's runtime, so the types must stay as they
// are.
extern "C" int __sanitizer_install_malloc_and_free_hooks(void (*allocated)(const volatile void*, size_t),
                                                         void (*freed)(const volatile void*));
#endif

namespace {
// The size of the biggest single request, not a sum, so many small allocations do not add up here.
size_t s_largest = 0;  // allocation since it was last reset

void WatchMemory() {
#ifdef __SANITIZE_ADDRESS__
  // Being a static local, it installs the hooks once, though each subject's test calls this.
  // Without the sanitizer s_largest stays 0 and the memory check below holds trivially.
  static const int s_installed = __sanitizer_install_malloc_and_free_hooks(
      [](const volatile void*, size_t size) { s_largest = std::max(s_largest, size); }, [](const volatile void*) {});
  (void)s_installed;
#endif
}

class Damage {
 public:
  explicit Damage(uint32_t seed) : _random(seed) {}

  Bytes operator()(Bytes data) {
    // One to four damages, each working on what the last one left.
    for (size_t count = 1 + Below(4); count; --count) Once(data);
    return data;
  }

 private:
  // An empty range gives 0, which spares a division by zero when the data has shrunk to nothing.
  size_t Below(size_t end) { return end ? _random() % end : 0; }

  void Once(Bytes& data) {
    constexpr uint8_t Telling[] = {0,   1,   0x7F, 0x80, 0xFF, 0xC9, 0xDD, 0xDF, '"',
                                   '{', '[', '<',  '&',  '%',  '.',  '/',  '\\'};
    // The length is cut to what follows the position: in 10 bytes at 7 it is at most 3. Empty data
    // gives 0 for both.
    const size_t at = Below(data.size()), length = std::min(Below(16) + 1, data.size() - at);
    const auto begin = data.begin() + long(at);
    switch (Below(6)) {
      case 0:
        if (!data.empty()) data[at] ^= uint8_t(1 << Below(8));
        break;
      case 1:
        if (!data.empty()) data[at] = Telling[Below(std::size(Telling))];
        break;
      case 2: data.erase(begin, begin + long(length)); break;
      case 3: data.insert(begin, 1 + Below(200), Telling[Below(std::size(Telling))]); break;
      case 4: data.resize(at); break;
      case 5: {
        // A copy, since inserting a vector's own range into itself is undefined.
        const Bytes part(begin, begin + long(length));
        data.insert(data.begin() + long(Below(data.size() + 1)), part.begin(), part.end());
        break;
      }
    }
  }

  std::minstd_rand _random;
};

struct FuzzTest : testing::TestWithParam<FuzzSubjectInfo> {};
}  // namespace

TEST_P(FuzzTest, EndsInAnErrorOrNothing) {
  const auto& subject = GetParam();
  const char* wish = std::getenv("FUZZ_SECONDS");
  const double seconds = wish ? std::atof(wish) : 0.3;
  // Without the variable the seed is 1, so each run damages in the same sequence and a failure can
  // be met again.
  Damage damage(wish ? std::random_device()() : 1);
  WatchMemory();
  std::optional<Session> session;
  if (!subject.HasOwnSessions) session.emplace();

  const FuzzSeeds seeds = subject.Seeds();
  const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
  for (size_t round = 0; std::chrono::steady_clock::now() < end; ++round) {
    // The seeds go in unharmed first. With 3 seeds, round 4 damages seeds[1].
    const Bytes data = round < seeds.size() ? seeds[round] : damage(seeds[round % seeds.size()]);
    // Reset after the data is made, or the damage's own allocations would count.
    s_largest = 0;
    // Only Error is an accepted answer; another exception leaves the loop and fails the test.
    try {
      subject.Read(data);
    } catch (const Error&) {
    }
    // Input of 1000 bytes may ask for 64000 at once, or for FreeMemory where that is more.
    ASSERT_LE(s_largest, std::max(subject.FreeMemory, 64 * data.size())) << testing::PrintToString(data);
  }
}

INSTANTIATE_TEST_SUITE_P(All, FuzzTest, testing::ValuesIn(FuzzSubject::All()),
                         [](const auto& subject) { return std::string(subject.param.Name); });
