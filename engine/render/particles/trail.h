#pragma once
// A ribbon that an object draws behind itself: ribbons of a dancer, the flight of a star.
#include <deque>
#include <vector>

#include "render/gradient.h"
#include "render/renderer.h"

class TrailRenderer : public Renderer {
 public:
  TrailRenderer() { CastsShadows = false; }

  Gradient Colors;                                // from the object to the end
  std::vector<RampKey> Width{{0, 0.1f}, {1, 0}};  // metres
  float Seconds = 1;                              // how long each piece stays
  float Step = 0.02f;                             // metres between two points
  bool Draws = true;                              // off: what there is fades away
  void Clear() { _points.clear(); }

  Bounds WorldBounds() const override;
  void Parts(std::vector<DrawItem>& into) override;
  bool IsAtRest() const override { return _points.size() < 2; }
  void Face(const ViewPoint& view) override;

 private:
  DESCRIBED;
  struct Point {
    Vec3 Place;
    double Time;
  };
  void OnLateUpdate() override;
  void OnDisabled() override;

  std::deque<Point> _points;  // newest first; the first follows the object
  Handle<Mesh> _mesh;
};
