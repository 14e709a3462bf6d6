#pragma once
// Where and when a screen has the more-apps button:
//
//   "VantorNetworkHubButtonViewComponent": { "HubButtonLocation": "MainMenu" }
//   "VNHBSandboxViewComponent": { "HubButtonLocation": "InGame" }                 // in a room, after a while of play
//
// As long as they are enabled and nothing is in front of the screen. What has closed often had its own button in the
// same corner, and children tap twice: so it comes back only some seconds later.
#include <string>

#include "game/ui/flow/view.h"

class VantorNetworkHubButtonViewComponent : public ViewComponent {
  DESCRIBED;

 public:
  void OnViewClosed() override { Remove(); }

 protected:
  virtual bool IsFree() const;  // nothing is in front
  void OnUpdate() override;
  void OnDisabled() override { Remove(); }

 private:
  void Remove();

  std::string _hubButtonLocation;
  bool _isShown = false, _hasBeenFree = false;
  float _rested = 0;  // seconds since something was in front
};
