#include "animation/ease.h"

#include <cmath>
#include <numbers>

#include "object/type.h"

TYPE(Ease, "Vantor.Engine.Ease") {
  type.Member("Default", Ease::Default);
  type.Member("Linear", Ease::Linear);
  type.Member("InSine", Ease::InSine);
  type.Member("OutSine", Ease::OutSine);
  type.Member("InOutSine", Ease::InOutSine);
  type.Member("InQuad", Ease::InQuad);
  type.Member("OutQuad", Ease::OutQuad);
  type.Member("InOutQuad", Ease::InOutQuad);
  type.Member("InCubic", Ease::InCubic);
  type.Member("OutCubic", Ease::OutCubic);
  type.Member("InOutCubic", Ease::InOutCubic);
  type.Member("InQuart", Ease::InQuart);
  type.Member("OutQuart", Ease::OutQuart);
  type.Member("InOutQuart", Ease::InOutQuart);
  type.Member("InQuint", Ease::InQuint);
  type.Member("OutQuint", Ease::OutQuint);
  type.Member("InOutQuint", Ease::InOutQuint);
  type.Member("InExpo", Ease::InExpo);
  type.Member("OutExpo", Ease::OutExpo);
  type.Member("InOutExpo", Ease::InOutExpo);
  type.Member("InCirc", Ease::InCirc);
  type.Member("OutCirc", Ease::OutCirc);
  type.Member("InOutCirc", Ease::InOutCirc);
  type.Member("InElastic", Ease::InElastic);
  type.Member("OutElastic", Ease::OutElastic);
  type.Member("InOutElastic", Ease::InOutElastic);
  type.Member("InBack", Ease::InBack);
  type.Member("OutBack", Ease::OutBack);
  type.Member("InOutBack", Ease::InOutBack);
  type.Member("InBounce", Ease::InBounce);
  type.Member("OutBounce", Ease::OutBounce);
  type.Member("InOutBounce", Ease::InOutBounce);
  type.Member("Flash", Ease::Flash);
}

namespace {
constexpr float Pi = std::numbers::pi_v<float>;

// Each family is written once, speeding up; Out and InOut are the same curve mirrored.
float Sine(float t) { return 1 - std::cos(t * Pi / 2); }
float Quad(float t) { return t * t; }
float Cubic(float t) { return t * t * t; }
float Quart(float t) { return t * t * t * t; }
float Quint(float t) { return t * t * t * t * t; }
float Expo(float t) { return std::exp2(10 * t - 10) - (1 - t) / 1024; }
float Circ(float t) { return 1 - std::sqrt(1 - t * t); }
float Elastic(float t) { return -std::exp2(10 * t - 10) * std::sin((10 * t - 10.75f) * 2 * Pi / 3); }
float Back(float t) { return t * t * (2.70158f * t - 1.70158f); }  // goes back by a tenth
float Bounce(float t) {                                            // four arcs, each higher than the one before
  struct Arc {
    float End, Middle, Height;  // along 2.75
  };
  const float x = (1 - t) * 2.75f;
  for (const Arc& arc : {Arc{1, 0, 0}, Arc{2, 1.5f, 0.75f}, Arc{2.5f, 2.25f, 0.9375f}})
    if (x < arc.End) return 1 - arc.Height - (x - arc.Middle) * (x - arc.Middle);
  return 1 - 0.984375f - (x - 2.625f) * (x - 2.625f);
}

template <float (*Curve)(float)>
float Along(int kind, float t) {
  if (kind == 0) return Curve(t);
  if (kind == 1) return 1 - Curve(1 - t);
  return t < 0.5f ? Curve(2 * t) / 2 : 1 - Curve(2 - 2 * t) / 2;
}
}  // namespace

float Eased(Ease ease, float time) {
  if (time <= 0) return 0;
  if (time >= 1) return 1;
  if (ease == Ease::Default) ease = Ease::OutQuad;
  if (ease == Ease::Linear || ease == Ease::Flash) return time;
  const int place = int(ease) - int(Ease::InSine), kind = place % 3;
  switch (place / 3) {
    case 0: return Along<Sine>(kind, time);
    case 1: return Along<Quad>(kind, time);
    case 2: return Along<Cubic>(kind, time);
    case 3: return Along<Quart>(kind, time);
    case 4: return Along<Quint>(kind, time);
    case 5: return Along<Expo>(kind, time);
    case 6: return Along<Circ>(kind, time);
    case 7: return Along<Elastic>(kind, time);
    case 8: return Along<Back>(kind, time);
    default: return Along<Bounce>(kind, time);
  }
}
