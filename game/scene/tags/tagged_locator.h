#pragma once
// TaggedSceneObjectLocator, TaggedComponentLocator: who bears a tag near a point.
//
//   TaggedComponentLocator<HintBehaviour> _hints;                       // or any interface
//   _hints.ForEachInRange(GlobalHintsTags::GlobalHint, position, 2, [&](Ref<HintBehaviour> hint) { ... });
//   Ref<SceneObject> player = _players.GetNearest(CharacterTags::Character, position);
//
// They go through the tag's bearers in the order in which those got it, as they stand when the search begins. Of two at
// the same distance the first is the nearest. Without a scene, those of all scenes count.
#include <limits>
#include <unordered_set>

#include "game/scene/tags/tag.h"
#include "scene/component.h"
#include "scene/scenes.h"

template <class T>
class TaggedLocator {
 public:
  // Skipped by this locator until it is included again.
  void AddExclusion(const T& element) { _excluded.insert(ObjectOf(element).InstanceId()); }
  void RemoveExclusion(const T& element) { _excluded.erase(ObjectOf(element).InstanceId()); }

  template <class F>
  void ForEach(const Tag& tag, F visit, Scene scene = {}) const {
    tag.ForEach<T>([&](Ref<T> element) {
      const Scene own = Place(*element).GetScene();
      if (own.IsLoaded() && (!scene || scene == own) && !_excluded.contains(element.InstanceId())) visit(element);
    });
  }

  template <class F>
  void ForEachInRange(const Tag& tag, Vec3 origin, float radius, F visit, Scene scene = {}) const {
    if (radius < 0) throw RangeError("radius");
    ForEach(
        tag,
        [&](Ref<T> element) {
          if (SquaredDistance(*element, origin) <= radius * radius) visit(element);
        },
        scene);
  }
  std::vector<Ref<T>> GetAllInRange(const Tag& tag, Vec3 origin, float radius, Scene scene = {}) const {
    std::vector<Ref<T>> found;
    ForEachInRange(
        tag, origin, radius, [&](Ref<T> element) { found.push_back(element); }, scene);
    return found;
  }

  // Empty if there is none.
  Ref<T> GetNearest(const Tag& tag, Vec3 origin, Scene scene = {}) const {
    return GetNearestInRange(tag, origin, std::numeric_limits<float>::infinity(), scene);
  }
  Ref<T> GetNearestInRange(const Tag& tag, Vec3 origin, float radius, Scene scene = {}) const {
    Ref<T> nearest;
    float least = std::numeric_limits<float>::infinity();
    ForEachInRange(
        tag, origin, radius,
        [&](Ref<T> element) {
          const float distance = SquaredDistance(*element, origin);
          if (distance < least) least = distance, nearest = element;
        },
        scene);
    return nearest;
  }

 private:
  static const Object& ObjectOf(const T& element) { return dynamic_cast<const Object&>(element); }
  static const SceneObject& Place(const T& element) {
    if constexpr (std::is_same_v<T, SceneObject>) {
      return element;
    } else {
      return dynamic_cast<const Component&>(element).OwnObject();
    }
  }
  static float SquaredDistance(const T& element, Vec3 origin) {
    const Vec3 way = Place(element).Position() - origin;
    return glm::dot(way, way);
  }

  std::unordered_set<int32_t> _excluded;
};

using TaggedSceneObjectLocator = TaggedLocator<SceneObject>;
template <class T>
using TaggedComponentLocator = TaggedLocator<T>;
