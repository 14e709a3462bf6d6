/*
 * Counts taps in one zone of the screen and, after three quick ones, opens the dashboard.
 * Initialize makes one object that is kept across scene loads; on each update it passes ended
 * touches and mouse releases to OnTap, which calls Decide at the third. Decide looks at the
 * settings, the device and, until ActivateDashboard has run once, asks for the access code. The
 * panel is copied only when there is no current one.
 */
#include "game/dashboard/dashboard_activator.h"

#include "assets/assets.h"
#include "game/dashboard/dashboard.h"
#include "game/grownups/gate/access_code_age_gate.h"
#include "game/platform/system/authentication_service.h"
#include "input/input.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"
#include "render/screen.h"
#include "scene/scenes.h"

TYPE(DashboardActivator, "Vantor.Debugging.Dashboard.DashboardActivator") { type.Base<Component>(); }

void DashboardActivator::Initialize() {
  if (!Scenes::FindAll<DashboardActivator>().empty()) return;
  SceneObject& activator = SceneObject::Create("DashboardActivator");
  Scenes::KeepAcrossLoads(activator);
  activator.AddComponent<DashboardActivator>();
}

static bool IsUpright() { return Screen::Size().x <= Screen::Size().y; }

void DashboardActivator::OnWake() {
  _wasUpright = IsUpright();
  _configuration = DynamicConfiguration::Create<DashboardConfiguration>();
  _configuration->Updated.Add(this, &DashboardActivator::OnConfigurationUpdated);
  _configuration->Load();
  // Hands the settings over at once, whether or not Load has fired Updated.
  OnConfigurationUpdated();
}

void DashboardActivator::OnConfigurationUpdated() { Dashboard::UpdateConfiguration(*_configuration); }

void DashboardActivator::OnUpdate() {
  for (const Touch& touch : Input::Touches())
    if (touch.Phase == TouchPhase::Ended) OnTap(touch.Position);
  const PointerButton& mouse = Input::Mouse();
  if (mouse.WentUp && !mouse.WasCanceled) OnTap(mouse.Position);
}

// Taps elsewhere neither count nor disturb.
void DashboardActivator::OnTap(Vec2 position) {
  constexpr Vec2 hitZone{0.06f, 0.4f};  // of the screen as it was at first; it turns with that
  constexpr float longestPause = 0.4f;  // seconds
  const bool isTurned = IsUpright() != _wasUpright;
  // On a screen upright from the start, 1000 by 2000, taps count from x 940 and y 1200 on; turned
  // to 2000 by 1000 the shares change places, which gives x 1200 and y 940.
  const Vec2 corner = Vec2(Screen::Size()) * (Vec2(1) - (isTurned ? Vec2(hitZone.y, hitZone.x) : hitZone));
  if (position.x < corner.x || position.y < corner.y) return;
  // The pause is taken between neighbours: taps at 5.0, 5.3 and 5.6 s make three, though 0.6 s
  // passed in all.
  _tapCount = Time::Now() - _timeAtLastTap > longestPause ? 1 : _tapCount + 1;
  _timeAtLastTap = Time::Now();
  if (_tapCount < 3) return;
  _tapCount = 0;
  Decide();
}

void DashboardActivator::Decide() {
  if (!_configuration->Enabled || !IsStaffDevice()) return;
  if (_accessCodeUsedThisSession) return ActivateDashboard();
  AccessCodeAgeGate::Show({this, &DashboardActivator::ActivateDashboard});
}

void DashboardActivator::ActivateDashboard() {
  _accessCodeUsedThisSession = true;
  if (!Dashboard::Current()) {
    const Handle<Template> panel = Packaged::Find<Template>("UI/Dashboard/Panel");
    if (!panel) return Log::Error("There is no dashboard to open", this);
    // Current() is read again below, so the copy must have set it by then.
    Scenes::KeepAcrossLoads(Copy(panel->Root()));
  }
  Dashboard::Current()->Activate();
}
