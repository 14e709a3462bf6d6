#pragma once
// Orders for std::sort and its like. What has one plain key needs none: std::ranges::sort(hits, {}, &RayHit::Distance).
#include <functional>
#include <vector>

#include "data/text.h"
#include "scene/component.h"

// The nearest component first.
struct ComponentDistanceComparer {
  Vec3 Origin;
  bool operator()(const Ref<Component>& x, const Ref<Component>& y) const { return Away(x) < Away(y); }

 private:
  float Away(const Ref<Component>& component) const {
    const Vec3 way = component->OwnObject().Position() - Origin;
    return glm::dot(way, way);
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
      const bool first = criterion(x), second = criterion(y);
      if (first != second) return first;
    }
    return false;
  }
};
