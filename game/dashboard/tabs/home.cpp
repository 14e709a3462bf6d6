// The tab "Home": the switches of the read-out of frame times, and that read-out. When it is first opened in a run, it
// tells what testers have chosen in earlier runs and still holds.
#include "canvas/label.h"
#include "canvas/toggle.h"
#include "data/preferences.h"
#include "data/text.h"
#include "game/core/services/core_services.h"
#include "game/dashboard/alternate_stages.h"
#include "game/dashboard/dashboard.h"
#include "game/dashboard/popup_message.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/platform/performance/dynamic_resolution_service.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/type.h"

namespace {
bool s_isTold = false;
const SessionReset s_homeReset([] { s_isTold = false; });

std::string EarlierChoices() {
  std::string choices;
  if (const Value held = Preferences::Find(DynamicResolutionService::RatioKey); const float* ratio = held.Get<float>())
    choices += "\nRooms are drawn at " + FixedText(*ratio, 2) + " of their size.";
  if (const auto stages = CoreServices::Get<AlternateStagesRedirect>())
    for (const auto& [view, alternates] : stages->GetRedirects())
      if (const std::string chosen = stages->AlternateOf(view); !chosen.empty())
        choices += "\n" + chosen + " opens in the place of " + view + ".";
  const auto servers = Dashboard::GetContent("Configurations");
  if (servers && servers->GetPrewarmState() && !DataServerClient::IsOffline)
    choices += "\nThe game asks a server, or as a game, that was typed in.";
  return choices;
}
}  // namespace

class HomeTabLayout : public Component {
  DESCRIBED;

 public:
  void OnDisplayFPSToggleChanged(bool state) { Dashboard::Current()->ToggleFPSDisplay(state); }
  void OnDisplayFPSBackgroundToggleChanged(bool state) { Dashboard::Current()->ToggleFPSDisplayBackground(state); }

 protected:
  void OnWake() override {
    _displayFPSToggle->SetQuietly(Dashboard::Current()->GetFPSDisplayState());
    _displayFPSBackgroundToggle->SetQuietly(Dashboard::Current()->GetFPSDisplayBackgroundState());
    if (std::exchange(s_isTold, true)) return;
    if (const std::string choices = EarlierChoices(); !choices.empty())
      _popup->ActivatePopup("Still as chosen in an earlier run:" + choices);
  }

 private:
  Ref<Toggle> _displayFPSToggle, _displayFPSBackgroundToggle;
  Ref<PopupMessage> _popup;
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
  type.Field("Popup", &HomeTabLayout::_popup);
  type.Method("OnDisplayFPSToggleChanged", &HomeTabLayout::OnDisplayFPSToggleChanged);
  type.Method("OnDisplayFPSBackgroundToggleChanged", &HomeTabLayout::OnDisplayFPSBackgroundToggleChanged);
}
TYPE(FPSDisplay, "Vantor.Debugging.Dashboard.FPSDisplay") { type.Base<Component>(); }
