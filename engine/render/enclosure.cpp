#include "render/enclosure.h"

#include "object/type.h"
#include "render/world.h"
#include "scene/scene_object.h"

TYPE(Enclosure, "Vantor.Engine.Enclosure") {
  type.Base<Component>();
  type.Field("Size", &Enclosure::Size);
  type.Field("Center", &Enclosure::Center);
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

bool Enclosure::Walls::Hide(const Bounds& thing) const {
  return Contains(Around, thing) && Contains(Box, BoundsThrough(thing, FromWorld));
}
