// MoodSlider: slides the light of the room's probes from one authored mood to the next, and after the last one back to
// the first.
//
//   "MoodSlider": { "Moods": ["Workbench/moods/Day", "Workbench/moods/Dusk"] }
#include "animation/tween.h"
#include "game/visuals/lighting/light_probes_data.h"
#include "object/type.h"

class MoodSlider : public Component {
  DESCRIBED;

 public:
  Event<> Arrived;
  void Slide();

 protected:
  void OnDestroyed() override { Lighting::RemoveProbes(); }

 private:
  std::vector<Handle<LightProbesDataAsset>> _moods;
  float _seconds = 1;
  size_t _mood = 0;
  Tween _slide;
};

TYPE(MoodSlider, "Vantor.Workbench.MoodSlider") {
  type.Base<Component>();
  type.Field("Moods", &MoodSlider::_moods);
  type.Field("Seconds", &MoodSlider::_seconds);
  type.Event("Arrived", &MoodSlider::Arrived);
  type.Method("Slide", &MoodSlider::Slide);
}

void MoodSlider::Slide() {
  if (_moods.empty() || _slide.IsPlaying()) return;
  const LightProbesData from = _moods[_mood]->Data, to = _moods[_mood = (_mood + 1) % _moods.size()]->Data;
  const auto show = [from, to](float share) {
    Lighting::SetProbes(LightProbesUtility::SampleGradient(std::vector{from, to}, share));
  };
  _slide = Tweens::Value(0.0f, 1.0f, _seconds, {this, show}).For(this).Then({this, [this] { Arrived(); }});
}
