#include "game/interaction/dragdrop/ceiling.h"

#include "loop/session.h"
#include "object/type.h"

TYPE(Ceiling, "Vantor.VIX.DragAndDrop.Ceiling") {
  type.Base<Component>();
  type.Field("Height", &Ceiling::_height);
  type.Field("Eaves", &Ceiling::_eaves);
  type.Field("HalfWidth", &Ceiling::_halfWidth);
  type.Field("HalfRidge", &Ceiling::_halfRidge);
}

namespace {
std::vector<Ref<Ceiling>> s_ceilings;
const SessionReset s_ceilingsReset([] { s_ceilings.clear(); });
}  // namespace

void Ceiling::OnEnabled() { s_ceilings.emplace_back(this); }
void Ceiling::OnDisabled() { std::erase(s_ceilings, Ref<Ceiling>(this)); }

float Ceiling::HeightAt(float x) const {
  const float aside = std::abs(x - OwnObject().Position().x);
  if (aside > _halfWidth) return Unlimited;
  if (_eaves == 0 || aside <= _halfRidge) return _height;
  return glm::mix(_height, _eaves, (aside - _halfRidge) / (_halfWidth - _halfRidge));
}

float Ceiling::Above(const Bounds& box) {
  float height = Unlimited;
  for (const Ref<Ceiling>& ceiling : s_ceilings)
    if (ceiling)
      for (const float x : {box.Min().x, box.Max().x}) height = std::min(height, ceiling->HeightAt(x));
  return height;
}
