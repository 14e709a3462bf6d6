#pragma once
// DashboardActivator: three quick taps at the right edge of the screen, in its upper part, open the dashboard; the
// first time after the start only with the access code. It exists on the studio's own devices alone.
#include "game/dashboard/dashboard_configuration.h"
#include "scene/component.h"

class DashboardActivator : public Component {
 public:
  static void Initialize();  // once

  void ActivateDashboard();

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void OnConfigurationUpdated();
  void OnTap(Vec2 position);
  void Decide();

  Handle<DashboardConfiguration> _configuration;
  bool _wasUpright = false;  // the screen, when this was made
  int _tapCount = 0;
  float _timeAtLastTap = 0;
  bool _accessCodeUsedThisSession = false;
};
