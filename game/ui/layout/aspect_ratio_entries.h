#pragma once
// Layouts that differ by the shape of the screen. When it wakes, the entry whose ratio of width to height is nearest to
// the screen's is applied, once:
//
//   "DynamicRectTransform": { "RectByAspectRatios": [
//       { "Name": "Tablet", "AspectRatio": 1.333, "Data": { "SizeDelta": [900, 600], ... } }, ... ] }
//
// "RecordedAspect": 1.78 takes the authored layout itself as the entry for that ratio.
#include <cmath>
#include <limits>
#include <vector>

#include "render/screen.h"

namespace AspectRatioEntries {
template <class Entry>
const Entry* Nearest(const std::vector<Entry>& entries) {
  const Int2 size = Screen::Size();
  const float ratio = float(size.x) / float(size.y);
  const Entry* nearest = nullptr;
  float smallest = std::numeric_limits<float>::max();
  for (const Entry& entry : entries) {
    const float difference = std::abs(entry.AspectRatio - ratio);
    if (difference >= smallest) continue;
    smallest = difference;
    nearest = &entry;
  }
  return nearest;
}

template <class Entry, class Data>
void Record(std::vector<Entry>& entries, float ratio, Data data) {
  if (ratio <= 0) return;
  for (Entry& entry : entries)
    if (std::abs(entry.AspectRatio - ratio) < 0.01f) {
      entry.AspectRatio = ratio;
      entry.Data = std::move(data);
      return;
    }
  entries.push_back({"", ratio, std::move(data)});
}
}  // namespace AspectRatioEntries
