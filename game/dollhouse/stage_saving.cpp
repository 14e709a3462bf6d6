// StageSaving: saves the floor when the child has not touched anything for a minute, once after each burst of touches.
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
    if (!Input::Touches().empty() || Input::Primary().Held) {
      _lastInputTime = Time::Now();
      _isDirty = true;
    } else if (_isDirty && Time::Now() - _lastInputTime >= _idleDuration) {
      _isDirty = false;
      const auto theatre = CoreServices::Get<ITheatreService>();
      if (const Ref<IStage> stage = theatre ? theatre->ActiveStage() : nullptr) stage->Save(true);
    }
  }

 private:
  float _idleDuration = 60;
  bool _isDirty = false;
  float _lastInputTime = 0;
};

TYPE(StageSaving, "Vantor.VIX.StageSaving") {
  type.Base<Component>();
  type.Field("IdleDuration", &StageSaving::_idleDuration).NonNegative();
}
