/*
 * Turns the server's JSON into the button's settings and answers questions about them. Loading
 * fills the plain fields at once but keeps the table of places raw, and EntryAt turns one place
 * into a LocationEntry when asked. Drawing an animation changes state: a name once handed out is
 * left out until the list is used up.
 */
#include "game/promotion/button/hub_button_configuration.h"

#include <algorithm>

#include "data/text.h"
#include "game/promotion/apps/creative.h"
#include "game/serialization/json/typed_reads.h"
#include "object/log.h"
#include "object/random.h"

using VantorNetworkHubButtonConfig::LocationEntry;

LocationEntry LocationEntry::FromHashtable(const ValueMap& table) {
  // Supplies the fallbacks, so an absent key gets the same value as in an entry that was never
  // read.
  const LocationEntry usual;
  return {.AppCycleTimeInSecs = GetValue(table, "AppCycleTimeInSecs", usual.AppCycleTimeInSecs),
          .CycleStartDelayInSecs = GetValue(table, "CycleStartDelayInSecs", usual.CycleStartDelayInSecs),
          .EnabledForFreeUser = GetValue(table, "EnabledForFreeUser", false),
          .EnabledForPaidUser = GetValue(table, "EnabledForPaidUser", false),
          .ButtonOffsetPercentage = GetValue(table, "ButtonOffsetPercentage", usual.ButtonOffsetPercentage),
          .ButtonTypes = GetValue(table, "ButtonTypes", usual.ButtonTypes)};
}

Vec2 LocationEntry::Offset() const {
  const size_t comma = ButtonOffsetPercentage.find(',');
  if (comma == std::string::npos) return {};
  // "10,-5" is cut at the first comma and gives (0.1, -0.05). One half that is no number makes the
  // whole offset zero.
  const auto x = ParseNumber(ButtonOffsetPercentage.substr(0, comma), NumberStyle::Any);
  const auto y = ParseNumber(ButtonOffsetPercentage.substr(comma + 1), NumberStyle::Any);
  return x && y ? Vec2(*x, *y) / 100.0f : Vec2(0);
}

std::optional<LocationEntry> VantorNetworkHubButtonConfiguration::EntryAt(const std::string& location) const {
  const Value* entry = _locations.Find(location);
  // A value that is no table, such as a bare 5, counts as an absent place.
  const ValueMap* table = entry ? entry->Get<ValueMap>() : nullptr;
  return table ? std::optional(LocationEntry::FromHashtable(*table)) : std::nullopt;
}

std::vector<std::string> VantorNetworkHubButtonConfiguration::TextureUris() const {
  return IconAddresses(Apps, {Mask, Outline});
}

std::string VantorNetworkHubButtonConfiguration::DrawAnimation(const std::string& buttonType) {
  const bool isKnown = buttonType == "Simple" || buttonType == "Complex" || buttonType == "0" || buttonType == "1";
  if (!isKnown || _simpleAnimations.empty()) return {};
  // All four accepted type names draw from this one pool. With X, Y and Z, three calls empty it
  // and the fourth fills it again.
  if (_undrawn.empty()) _undrawn = _simpleAnimations;
  const auto drawn = _undrawn.begin() + Random::Range(0, int(_undrawn.size()));
  // Copied before the erase, which invalidates the iterator.
  const std::string name = *drawn;
  _undrawn.erase(drawn);
  return name;
}

void VantorNetworkHubButtonConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const ValueMap& values = json.Values();
  if (values.empty()) return;
  ShowExitGate = GetValue(values, "ShowExitGate", true);
  UseButtonAgeGate = GetValue(values, "UseButtonAgeGate", false);
  Cycle = CycleNamed(GetValue(values, "CycleType", "NoCycle"));
  Mask = GetValue(values, "Mask", "");
  Outline = GetValue(values, "Outline", "");
  StandardImageResolution = GetValue(values, "StandardImageResolution", 128);
  // Without this key the earlier list stays, whereas the fields above go back to their defaults.
  if (values.Find("Apps"))
    Apps = AppLists::ForButton(
        GetValue(values, "Apps", std::vector<std::string>()), GetValue(values, "ReprioritizeInstalledApps", true),
        GetValue(values, "IconCountToReprioritizeInstalledApps", 5), GetValue(values, "MaxNbIconToShow", 0));
  if (values.Find("SimpleAnimations")) {
    _simpleAnimations = GetValue(values, "SimpleAnimations", std::vector<std::string>());
    // Names left over from the old list must not be drawn any more.
    _undrawn.clear();
  }
  if (values.Find("ComplexAnimations")) Log::Error("Unsupported animation type, please switch to simple animation");
  _locations = GetValue(values, "Locations", ValueMap());
}
