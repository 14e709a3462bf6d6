// InstrumentKey: sounds at once when a finger comes down on it, and when one slides over from a key beside it.
//
//   "InstrumentKey": { "Push": [0, -0.012, 0] }, "AudioPlayer": { "AudioAssets": ["sounds/instruments/piano_1"] }
//   "wire": [{ "on": "InstrumentKey.Struck", "call": "AudioPlayer.PlayRandom" }]
//
// It takes no drags: they carry the instrument, or whatever is above it in the tree wants to do with them.
#include "game/visuals/tweens/tween_animation.h"
#include "input/roles.h"
#include "object/type.h"

class InstrumentKey : public BaseTweenAnimation, public IPointerDown, public IPointerEnter {
  DESCRIBED;

 public:
  void OnPointerDown(const PointerPtr&) override { Strike(); }
  void OnPointerEnter(const PointerPtr& event) override;

 protected:
  Tween DoAnimation(SceneObject& target) override;

 private:
  void Strike();

  Event<> _struck;
  Vec3 _push{0, -0.012f, 0};  // how far it gives way
  int32_t _vibrations = 1;    // there and back
};

TYPE(InstrumentKey, "Vantor.VIX.Content.Instruments.InstrumentKey") {
  type.Base<BaseTweenAnimation>();
  type.Field("Push", &InstrumentKey::_push);
  type.Field("Vibrations", &InstrumentKey::_vibrations).NonNegative();
  type.Event("Struck", &InstrumentKey::_struck);
}

// Neither a finger that is only about to press, nor one that carries a mug past.
void InstrumentKey::OnPointerEnter(const PointerPtr& event) {
  const Ref<SceneObject> pressed = event->PressHit.Object;
  const bool isDown = event->Pressed || event->Dragging;
  if (isDown && pressed && pressed->Parent() == OwnObject().Parent()) Strike();
}

void InstrumentKey::Strike() {
  _struck();
  Do();
}

Tween InstrumentKey::DoAnimation(SceneObject& target) {
  constexpr float Seconds = 0.05f;  // one way
  return Tweens::MoveLocal(target, _push, Seconds).ByOffset().Repeat(2 * _vibrations, Passes::ThereAndBack);
}
