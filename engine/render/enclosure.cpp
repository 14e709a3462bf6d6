#include "render/enclosure.h"

#include <algorithm>

#include "object/type.h"
#include "render/frame/world.h"
#include "scene/scene_object.h"

TYPE(Enclosure, "Vantor.Engine.Enclosure") {
  type.Base<Component>();
  type.Field("Size", &Enclosure::Size);
  type.Field("Center", &Enclosure::Center);
}

TYPE(Partition, "Vantor.Engine.Partition") {
  type.Base<Component>();
  type.Field("Size", &Partition::Size);
  type.Field("Center", &Partition::Center);
}

void Enclosure::OnEnabled() { RenderWorld::Get().Enclosures.emplace_back(this); }
void Enclosure::OnDisabled() { std::erase(RenderWorld::Get().Enclosures, Ref<Enclosure>(this)); }

std::optional<Enclosure::Walls> Enclosure::Shut() const {
  if (!IsShut) return {};
  const Bounds box{Center, Size / 2.0f};
  const Mat4 toWorld = OwnObject().ToWorld();
  return Walls{BoundsThrough(box, toWorld), box, glm::inverse(toWorld)};
}

static bool Contains(const Bounds& outer, const Bounds& inner) {
  return outer.Contains(inner.Min()) && outer.Contains(inner.Max());
}

// The soft blob below a thing is broader than that, and would show as a line on the door.
bool Enclosure::Walls::Hide(const Bounds& thing) const {
  constexpr float Flat = 0.001f;
  const Bounds shown = thing.Extents.y < Flat ? Bounds{thing.Center, {}} : thing;
  return Contains(Around, shown) && Contains(Box, BoundsThrough(shown, FromWorld));
}

void Partition::OnEnabled() { RenderWorld::Get().Partitions.emplace_back(this); }
void Partition::OnDisabled() { std::erase(RenderWorld::Get().Partitions, Ref<Partition>(this)); }

std::optional<Partition::Shade> Partition::From(Vec3 eye) const {
  const Mat4 toWorld = OwnObject().ToWorld();
  const int thin = Size.x < Size.z ? 0 : 2;
  Vec3 through(0), across(0), up(0, Size.y / 2, 0);
  through[thin] = Size[thin] / 2, across[2 - thin] = Size[2 - thin] / 2;
  const Vec3 middle(toWorld * Vec4(Center, 1));
  Vec3 away = Vec3(toWorld * Vec4(through, 0));  // from the eye
  if (glm::dot(eye - middle, away) > 0) away = -away;
  if (glm::dot(eye - middle, away) > -glm::dot(away, away)) return {};  // it looks along the wall, or is in it
  std::array<Vec3, 4> corners{-across - up, across - up, across + up, -across + up};
  for (Vec3& corner : corners) corner = middle + away + Vec3(toWorld * Vec4(corner, 0));

  const auto plane = [](Vec3 normal, Vec3 at, Vec3 inside) {
    normal = Normalized(normal);
    if (glm::dot(inside - at, normal) < 0) normal = -normal;
    return Vec4(normal, -glm::dot(normal, at));
  };
  Shade shade{plane(away, middle, middle + away)};
  for (size_t i = 0; i < corners.size(); ++i) {
    const Vec3 from = corners[i], to = corners[(i + 1) % corners.size()];
    const auto side = [&](Vec3 shift) {
      return plane(glm::cross(from + shift - eye, to + shift - eye), eye, middle + away);
    };
    shade[i + 1] = side({});
    // At one of its ends the near side stands out. Above and below, too; but both would hide more than the wall does.
    const Vec3 toNear = -2.0f * away;
    const bool isUpright = i % 2 == 1;
    if (isUpright && glm::dot(shade[i + 1], Vec4(from + toNear, 1)) < 0) shade[i + 1] = side(toNear);
  }
  return shade;
}

bool Partition::Hides(const Shade& shade, const Bounds& thing) {
  return std::ranges::all_of(shade, [&](const Vec4& plane) {
    return glm::dot(plane, Vec4(thing.Center, 1)) > glm::dot(glm::abs(Vec3(plane)), thing.Extents);
  });
}
