#include "game/core/values/versions.h"

#include <algorithm>

#include "object/error.h"

namespace {
// Raises one number; those behind it begin again, those before it are written.
Version Next(const Version& version, size_t place, int step) {
  if (step < 0) throw RangeError("step");
  Version next = version;
  for (size_t i = 0; i <= place; ++i) next.Numbers[i] = std::max(next.Numbers[i], 0);
  next.Numbers[place] += step;
  for (size_t i = place + 1; i < next.Numbers.size(); ++i) next.Numbers[i] = std::min(next.Numbers[i], 0);
  return next;
}
}  // namespace

Version NextMajor(const Version& version, int step) { return Next(version, 0, step); }
Version NextMinor(const Version& version, int step) { return Next(version, 1, step); }
Version NextBuild(const Version& version, int step) { return Next(version, 2, step); }
Version NextRevision(const Version& version, int step) { return Next(version, 3, step); }

Version WithStep(const Version& version, int major, int minor, int build, int revision) {
  if (major < 0) throw RangeError("major");
  if (minor < 0) throw RangeError("minor");
  const auto& [m, n, b, r] = version.Numbers;
  Version next{{m + major, n + minor, std::max(b + build, -1), std::max(r + revision, -1)}};
  if (next.Numbers[3] >= 0 && next.Numbers[2] < 0) throw RangeError("build");
  return next;
}
