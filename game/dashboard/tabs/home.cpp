// The tab "Home": the switches of the read-out of frame times, and that read-out.
#include "canvas/label.h"
#include "canvas/toggle.h"
#include "data/text.h"
#include "game/dashboard/dashboard.h"
#include "loop/time.h"
#include "object/type.h"

class HomeTabLayout : public Component {
  DESCRIBED;

 public:
  void OnDisplayFPSToggleChanged(bool state) { Dashboard::Current()->ToggleFPSDisplay(state); }
  void OnDisplayFPSBackgroundToggleChanged(bool state) { Dashboard::Current()->ToggleFPSDisplayBackground(state); }

 protected:
  void OnWake() override {
    _displayFPSToggle->SetQuietly(Dashboard::Current()->GetFPSDisplayState());
    _displayFPSBackgroundToggle->SetQuietly(Dashboard::Current()->GetFPSDisplayBackgroundState());
  }

 private:
  Ref<Toggle> _displayFPSToggle, _displayFPSBackgroundToggle;
};

// "16.7ms 60fps": the last frame.
class FPSDisplay : public Component {
 protected:
  void OnUpdate() override {
    const double seconds = Time::RawDelta();
    if (seconds <= 0) return;
    GetBelow<Label>()->SetText(FixedText(seconds * 1000, 1) + "ms " + FixedText(1 / seconds, 0) + "fps");
  }
};

TYPE(HomeTabLayout, "Vantor.Debugging.Dashboard.HomeTabLayout") {
  type.Base<Component>();
  type.Field("DisplayFPSToggle", &HomeTabLayout::_displayFPSToggle);
  type.Field("DisplayFPSBackgroundToggle", &HomeTabLayout::_displayFPSBackgroundToggle);
  type.Method("OnDisplayFPSToggleChanged", &HomeTabLayout::OnDisplayFPSToggleChanged);
  type.Method("OnDisplayFPSBackgroundToggleChanged", &HomeTabLayout::OnDisplayFPSBackgroundToggleChanged);
}
TYPE(FPSDisplay, "Vantor.Debugging.Dashboard.FPSDisplay") { type.Base<Component>(); }
