#include "render/distance_bands.h"

#include <algorithm>

#include "loop/frame_loop.h"
#include "object/guard.h"

static std::vector<Ref<DistanceBands>> s_all;

struct BandWatch {
  static void Tell() {
    std::erase_if(s_all, [](const Ref<DistanceBands>& bands) { return !bands; });
    for (const Ref<DistanceBands>& bands : std::vector(s_all))
      if (bands) Guarded(bands, [&] { bands->Tell(); });
  }
};
static const EngineEntry s_watch(typeid(Phases::PostLateUpdate), EngineOrder::DistanceBands, typeid(BandWatch),
                                 &BandWatch::Tell);

DistanceBands::DistanceBands() { s_all.emplace_back(this); }
DistanceBands::~DistanceBands() = default;

void DistanceBands::SetSpheres(const std::vector<Sphere>* spheres, int count) {
  _spheres = spheres;
  _count = count;
  _known.clear();
}

int DistanceBands::Count() const { return _spheres ? std::min(_count, int(_spheres->size())) : 0; }

int DistanceBands::BandOf(int index) const {
  const Sphere& sphere = (*_spheres)[size_t(index)];
  float distance = glm::distance(From ? From->Position() : Vec3(), sphere.Center) - sphere.Radius;
  return int(std::upper_bound(_distances.begin(), _distances.end(), distance) - _distances.begin());
}

int DistanceBands::Indices(int band, std::span<int> into) const {
  int found = 0;
  for (int i = 0; i < Count(); ++i) {
    if (BandOf(i) != band) continue;
    if (size_t(found) < into.size()) into[size_t(found)] = i;
    ++found;
  }
  return found;
}

void DistanceBands::Tell() {
  if (!IsEnabled || Changed.IsEmpty()) return;
  size_t before = _known.size();
  _known.resize(size_t(Count()), -1);
  for (int i = 0; i < int(_known.size()) && i < Count(); ++i) {
    int band = BandOf(i), old = std::exchange(_known[size_t(i)], band);
    if (old != band && size_t(i) < before) Changed(i, old, band);
  }
}
