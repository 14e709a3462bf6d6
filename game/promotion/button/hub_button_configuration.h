#pragma once
// What a server says about the more-apps button ("VantorNetworkHubButton"): whose icons it shows, and at which places:
//
//   { "Apps": ["PUD", "BEE"], "Locations": { "MainMenu": { "EnabledForPaidUser": true } } }
#include <optional>
#include <string>
#include <vector>

#include "game/persistence/configurations/dynamic_configuration.h"
#include "game/promotion/apps/app_lists.h"
#include "object/maths.h"

namespace VantorNetworkHubButtonConfig {
struct LocationEntry {
  int32_t AppCycleTimeInSecs = 5;      // that each icon stays; below 1 the first one does
  int32_t CycleStartDelayInSecs = 10;  // longer, for the first one of a button that comes back
  bool EnabledForFreeUser = false;
  bool EnabledForPaidUser = false;                  // for everybody, whatever its name says
  std::string ButtonOffsetPercentage = "0,0";       // of its distance from the middle of the screen, towards that
  std::vector<std::string> ButtonTypes{"Complex"};  // in turn

  static LocationEntry FromHashtable(const ValueMap& table);
  Vec2 Offset() const;  // in parts of 1; none if the text is no two numbers
};
}  // namespace VantorNetworkHubButtonConfig

class VantorNetworkHubButtonConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "VantorNetworkHubButton"; }

  bool ShowExitGate = true;       // before a page that the hub leads to
  bool UseButtonAgeGate = false;  // before the hub
  AppCycle Cycle = AppCycle::NoCycle;
  std::string Mask, Outline;              // pictures that all icons wear
  int32_t StandardImageResolution = 128;  // pixels of an icon on a coarse screen
  std::vector<std::string> Apps;

  // None: nothing shows there.
  std::optional<VantorNetworkHubButtonConfig::LocationEntry> EntryAt(const std::string& location) const;
  bool HasLocations() const { return !_locations.empty(); }
  std::vector<std::string> TextureUris() const;  // of all pictures, each once
  // Each of "SimpleAnimations" once, in any order, before one comes again. Empty: there is none of that type.
  std::string DrawAnimation(const std::string& buttonType);

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  ValueMap _locations;
  std::vector<std::string> _simpleAnimations{"Icon_Sparkle"}, _undrawn;
};
