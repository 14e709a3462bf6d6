// StageSaving: saves the floor when the child has not touched anything for a minute, once after each burst of touches.
// One who plays on without a pause loses no more than two minutes: then it is the next moment without a finger. A palm
// that rests on the screen leaves none, so it is not waited for longer than as much again.
#include "game/core/services/core_services.h"
#include "game/scene/theatre/theatre_service.h"
#include "input/input.h"
#include "loop/time.h"
#include "object/type.h"
#include "scene/component.h"

class StageSaving : public Component {
  DESCRIBED;

 protected:
  void OnUpdate() override {
    const bool isTouched = !Input::Touches().empty() || Input::Primary().Held;
    if (isTouched) {
      _lastInputTime = Time::Now();
      if (!std::exchange(_isDirty, true)) _firstInputTime = _lastInputTime;
    }
    const float unsaved = Time::Now() - _firstInputTime;
    const bool isDue =
        isTouched ? unsaved >= LongestHeld : unsaved >= LongestUnsaved || Time::Now() - _lastInputTime >= _idleDuration;
    if (!_isDirty || !isDue) return;
    _isDirty = false;
    const auto theatre = CoreServices::Get<ITheatreService>();
    if (const Ref<IStage> stage = theatre ? theatre->ActiveStage() : nullptr) stage->Save(true);
  }

 private:
  static constexpr float LongestUnsaved = 120, LongestHeld = 240;

  float _idleDuration = 60;
  bool _isDirty = false;
  float _firstInputTime = 0, _lastInputTime = 0;  // since it was saved
};

TYPE(StageSaving, "Vantor.VIX.StageSaving") {
  type.Base<Component>();
  type.Field("IdleDuration", &StageSaving::_idleDuration).NonNegative();
}
