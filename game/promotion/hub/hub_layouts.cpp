/*
 * Decides which layouts a place may show. A target set for the place comes first, then the kind of
 * its entry; GetRandomLayout and IsValidLayout both ask LayoutsAt, so a layout that is drawn also
 * counts as valid. Targets last until they are cleared or the session is reset.
 */
#include "game/promotion/hub/hub_layouts.h"

#include <algorithm>

#include "game/serialization/json/typed_reads.h"
#include "loop/session.h"
#include "object/random.h"
#include "object/type.h"

TYPE(HubLayout, "Vantor.VantorNetwork.HubLayout") {
  type.Member("VideoPopup", HubLayout::VideoPopup);
  type.Member("ImagePopup", HubLayout::ImagePopup);
  type.Member("LargeIcons", HubLayout::LargeIcons);
}

namespace VantorNetworkHubLayoutConfiguration {
namespace {
const Layout s_layouts[] = {{HubLayout::VideoPopup, {"VideoPopupTrigger"}},
                            {HubLayout::ImagePopup, {"ImagePopup"}},
                            {HubLayout::LargeIcons, {"LargeIcons"}}};
std::vector<TargetedLocation> s_targets;
const SessionReset s_targetsReset([] { s_targets.clear(); });

std::vector<HubLayout> LayoutsAt(const AdConfig::AdEntry& entry) {
  // A target counts even if its list is empty; the callers then fall back to the video popup, not
  // to the kind.
  if (const std::optional<TargetedLocation> target = TargetAt(entry.Location)) return target->SupportedLayouts;
  switch (entry.Kind()) {
    case AdConfig::AdType::Interstitial: return {HubLayout::ImagePopup};
    case AdConfig::AdType::HubButton: return {HubLayout::LargeIcons};
    default: return {HubLayout::VideoPopup};
  }
}
}  // namespace

Layout Layout::FromHashtable(const ValueMap& table) {
  const std::optional<HubLayout> name = TryParse<HubLayout>(GetValue(table, "Name", ""));
  // An unknown name drops the sections too, as they were meant for another layout.
  return name ? Layout{*name, GetValue(table, "Sections", std::vector<std::string>())} : Layout();
}

// A new HubLayout needs its row in s_layouts, since the search counts on finding one.
const Layout& GetLayoutFromType(HubLayout layout) { return *std::ranges::find(s_layouts, layout, &Layout::Name); }

TargetedLocation TargetedLocation::FromHashtable(const ValueMap& table) {
  TargetedLocation target{GetValue(table, "Location", ""), {}};
  for (const std::string& name : GetValue(table, "SupportedLayouts", std::vector<std::string>()))
    if (const std::optional<HubLayout> layout = TryParse<HubLayout>(name)) target.SupportedLayouts.push_back(*layout);
  return target;
}

void SetTarget(TargetedLocation target) {
  // Keeps one target for each place. TargetAt takes the first match, so an older one left in the
  // list would win over the new.
  ClearTarget(target.Location);
  s_targets.push_back(std::move(target));
}
void ClearTarget(const std::string& location) {
  std::erase_if(s_targets, [&](const TargetedLocation& target) { return target.Location == location; });
}

std::optional<TargetedLocation> TargetAt(const std::string& location) {
  const auto target = std::ranges::find(s_targets, location, &TargetedLocation::Location);
  return target == s_targets.end() ? std::nullopt : std::optional(*target);
}

HubLayout GetRandomLayout(const AdConfig::AdEntry& entry) {
  const std::vector<HubLayout> layouts = LayoutsAt(entry);
  // An empty list leaves nothing to draw from, so it is answered before the index is made.
  return layouts.empty() ? HubLayout::VideoPopup : layouts[size_t(Random::Range(0, int(layouts.size())))];
}

bool IsValidLayout(HubLayout layout, const AdConfig::AdEntry& entry) {
  const std::vector<HubLayout> layouts = LayoutsAt(entry);
  return layouts.empty() ? layout == HubLayout::VideoPopup : std::ranges::count(layouts, layout) > 0;
}
}  // namespace VantorNetworkHubLayoutConfiguration
