#pragma once
// VantorNetworkHubLayoutConfiguration: what the hub's window shows for which kind of place: all games, or one with its
// picture or its film. A place may be made an exception:
//
//   VantorNetworkHubLayoutConfiguration::SetTarget({"Sandbox", {HubLayout::LargeIcons}});
#include <optional>
#include <string>
#include <vector>

#include "game/ads/configurations/ad_config.h"

// Reports and templates name them so.
enum class HubLayout { VideoPopup = 0, ImagePopup = 1, LargeIcons = 2 };

namespace VantorNetworkHubLayoutConfiguration {
struct Layout {
  HubLayout Name = HubLayout::VideoPopup;
  std::vector<std::string> Sections;  // templates of its views

  // From "Name" and "Sections". An unknown name leaves a film without views.
  static Layout FromHashtable(const ValueMap& table);
};
const Layout& GetLayoutFromType(HubLayout layout);

struct TargetedLocation {
  std::string Location;
  std::vector<HubLayout> SupportedLayouts;  // one of them, in place of what its kind has; none: a film

  // From "Location" and "SupportedLayouts", their names. Unknown ones are left out.
  static TargetedLocation FromHashtable(const ValueMap& table);
};
void SetTarget(TargetedLocation target);  // instead of an earlier one for that place
void ClearTarget(const std::string& location);
std::optional<TargetedLocation> TargetAt(const std::string& location);  // none: it is no exception

HubLayout GetRandomLayout(const AdConfig::AdEntry& entry);
bool IsValidLayout(HubLayout layout, const AdConfig::AdEntry& entry);  // it may show there
}  // namespace VantorNetworkHubLayoutConfiguration
