// InstrumentKey: sounds at once when a finger comes down on it, and when one slides over from a key beside it.
//
//   "InstrumentKey": { "Push": [0, -0.012, 0] }, "AudioPlayer": { "AudioAssets": ["sounds/instruments/piano_1"] }
//   "wire": [{ "on": "InstrumentKey.Struck", "call": "AudioPlayer.PlayRandom" }]
//
// It takes no drags: they carry the instrument, or whatever is above it in the tree wants to do with them.
#include "game/visuals/tweens/tween_animation.h"
#include "input/event_system.h"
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
  void StrikePassed(const PointerEvent& event);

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
  if (!isDown || !pressed || pressed->Parent() != OwnObject().Parent()) return;
  StrikePassed(*event);
  Strike();
}

// On a slow screen a quick finger passes whole keys from one picture to the next.
void InstrumentKey::StrikePassed(const PointerEvent& event) {
  constexpr int Steps = 12;
  const Ref<EventSystem> system = EventSystem::Current();
  if (!system) return;
  const auto passing = std::make_shared<PointerEvent>();
  Ref<InstrumentKey> last;
  for (int step = 0; step < Steps; ++step) {
    passing->Position = passing->PressPosition = event.Position - event.Delta * (1 - float(step) / Steps);
    std::vector<PointerHit> hits;
    system->Raycast(passing, hits);
    const Ref<InstrumentKey> key =
        hits.empty() ? Ref<InstrumentKey>() : hits.front().Object->GetComponent<InstrumentKey>();
    if (!key || key == last || key->OwnObject().Parent() != OwnObject().Parent()) continue;
    if (step > 0 && key != Ref(*this)) key->Strike();  // the first one has sounded when the finger came
    last = key;
  }
}

void InstrumentKey::Strike() {
  _struck();
  Do();
}

Tween InstrumentKey::DoAnimation(SceneObject& target) {
  constexpr float Seconds = 0.05f;  // one way
  return Tweens::MoveLocal(target, _push, Seconds).ByOffset().Repeat(2 * _vibrations, Passes::ThereAndBack);
}
