#include "physics/simplex.h"

#include <algorithm>
#include <cmath>

using glm::dot, glm::cross, glm::dvec3;

bool Simplex::Has(dvec3 point) const {
  return std::any_of(_corners.begin(), _corners.begin() + _count, [&](const Corner& c) { return c.Point == point; });
}

dvec3 Simplex::OnB() const {
  dvec3 sum;
  for (int i = 0; i < _count; ++i) sum += _corners[size_t(i)].OnB * _corners[size_t(i)].Weight;
  return sum;
}

// How the corners mix to the point nearest to the origin on the line, plane or space through them. None if that point
// lies outside of them, or if fewer corners span as much.
std::optional<Simplex::Weights> Simplex::Weigh(const Part& part) const {
  constexpr double Flat = 1e-14;
  const auto edge = [&](int corner) { return _corners[part.Corners[size_t(corner)]].Point; };
  const dvec3 o = edge(0);
  Weights weights{1, 0, 0, 0};
  if (part.Count == 2) {
    const dvec3 a = edge(1) - o;
    const double aa = dot(a, a);
    if (aa == 0) return {};
    weights[1] = -dot(o, a) / aa;
  } else if (part.Count == 3) {
    const dvec3 a = edge(1) - o, b = edge(2) - o;
    const double aa = dot(a, a), ab = dot(a, b), bb = dot(b, b), area = aa * bb - ab * ab;
    if (area <= Flat * aa * bb) return {};
    weights[1] = (dot(o, b) * ab - dot(o, a) * bb) / area;
    weights[2] = (dot(o, a) * ab - dot(o, b) * aa) / area;
  } else if (part.Count == 4) {
    const dvec3 a = edge(1) - o, b = edge(2) - o, c = edge(3) - o, bc = cross(b, c);
    const double volume = dot(a, bc);
    if (volume * volume <= Flat * Flat * dot(a, a) * dot(bc, bc)) return {};
    weights[1] = -dot(o, bc) / volume;
    weights[2] = -dot(o, cross(c, a)) / volume;
    weights[3] = -dot(o, cross(a, b)) / volume;
  }
  weights[0] = 1 - weights[1] - weights[2] - weights[3];
  if (std::any_of(weights.begin(), weights.end(), [](double weight) { return weight < 0; })) return {};
  return weights;
}

dvec3 Simplex::Narrow() {
  double least = double(Unlimited);
  dvec3 nearest;
  Part nearestPart;
  Weights nearestWeights{};
  for (int chosen = 1; chosen < 1 << _count; ++chosen) {
    Part part;
    for (int i = 0; i < _count; ++i)
      if (chosen >> i & 1) part.Corners[size_t(part.Count++)] = uint8_t(i);
    const std::optional<Weights> weights = Weigh(part);
    if (!weights) continue;
    dvec3 point;  // with four corners it is the origin
    for (int i = 0; i < part.Count && part.Count < 4; ++i)
      point += _corners[part.Corners[size_t(i)]].Point * (*weights)[size_t(i)];
    if (dot(point, point) >= least) continue;
    least = dot(point, point);
    nearest = point;
    nearestPart = part;
    nearestWeights = *weights;
  }
  _count = nearestPart.Count;
  for (int i = 0; i < _count; ++i) {
    _corners[size_t(i)] = _corners[nearestPart.Corners[size_t(i)]];  // they keep their order
    _corners[size_t(i)].Weight = nearestWeights[size_t(i)];
  }
  return nearest;
}
