#pragma once
// Sorts spheres into bands by their distance from one object: near, middle, far.
//
//   bands.SetSpheres(&_spheres, int(_spheres.size()));      // the array stays the caller's, and may change
//   bands.SetDistances({4, 12});                            // bands 0, 1 and, beyond 12 m, 2
//   int near = bands.Indices(0, _found);
#include <span>
#include <vector>

#include "object/event.h"
#include "object/maths.h"
#include "scene/scene_object.h"

class DistanceBands : public Object {
 public:
  DistanceBands();
  ~DistanceBands() override;

  void SetSpheres(const std::vector<Sphere>* spheres, int count);
  void SetDistances(std::vector<float> distances) { _distances = std::move(distances); }  // rising
  Ref<SceneObject> From;
  bool IsEnabled = true;

  // Found when asked: how many there are in the band, and the first of them. Distances count to a sphere's surface.
  int Indices(int band, std::span<int> into) const;
  Event<int, int, int> Changed;  // sphere, old band, new band; once a frame, if anybody listens

 private:
  friend struct BandWatch;
  int BandOf(int sphere) const;
  int Count() const;
  void Tell();

  const std::vector<Sphere>* _spheres = nullptr;
  int _count = 0;
  std::vector<float> _distances;
  std::vector<int> _known;
};
