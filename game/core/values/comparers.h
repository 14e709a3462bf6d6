#pragma once
// Orders for std::sort and its like. What has one plain key needs none: std::ranges::sort(hits, {}, &RayHit::Distance).
#include <cmath>
#include <functional>
#include <vector>

#include "data/text.h"
#include "scene/component.h"

// The nearest component first; before all one whose place is not a number.
struct ComponentDistanceComparer {
  Vec3 Origin;
  bool operator()(const Ref<Component>& x, const Ref<Component>& y) const {
    if (!x || !y) throw NullArgumentError(x ? "y" : "x");
    return Away(*x) < Away(*y);
  }

 private:
  float Away(const Component& component) const {
    const Vec3 way = component.OwnObject().Position() - Origin;
    const float square = glm::dot(way, way);
    return std::isnan(square) ? -1 : square;
  }
};

// What is gone comes first.
struct ObjectNameComparer {
  TextOrder Order = TextOrder::Ordinal;
  template <class T>
  bool operator()(const Ref<T>& x, const Ref<T>& y) const {
    return x && y ? Compare(x->Name(), y->Name(), Order) < 0 : !x && y;
  }
};

// What meets the first criterion, then what meets the second...
template <class T>
struct PredicateComparer {
  std::vector<std::function<bool(const T&)>> Criteria;
  bool operator()(const T& x, const T& y) const {
    for (const auto& criterion : Criteria) {
      if (!criterion) continue;
      const bool first = criterion(x), second = criterion(y);
      if (first != second) return first;
    }
    return false;
  }
};
