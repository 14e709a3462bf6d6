/*
 * Maps rooms, things and items of the game to the names used in reports. Rooms go through a fixed
 * table, things through their character or object name, and what has no room name becomes "N/A".
 */
#include "game/telemetry/play/names.h"

#include "game/characters/character_instance.h"
#include "game/core/services/core_services.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/stage_characters/character_handler.h"
#include "game/ui/flow/flow_parameters.h"
#include "object/guid.h"

namespace {
const std::string None = "N/A";
}

// A tag is a room exactly if the table in OfRoom lists it, so adding an entry there changes this
// answer too.
bool TelemetryNames::IsRoom(const Tag& room) { return OfRoom(room) != None; }

std::string TelemetryNames::OfRoom(const Tag& room) {
  using Rooms = RegionTrackingTags;
  static const std::map<Tag, std::string> names = {{Rooms::RegionBoltessaRoom, "boltessa_room"},
                                                   {Rooms::RegionCorridor_MainFloor, "corridor_mainfloor"},
                                                   {Rooms::RegionHowlinaRoom, "howlina_room"},
                                                   {Rooms::RegionKitchen, "kitchen"},
                                                   {Rooms::RegionVelvetineRoom, "velvetine_room"},
                                                   {Rooms::RegionCorridor_DormRoom, "corridor_dormroom"},
                                                   {Rooms::RegionGloamery, "gloamery"}};
  const auto found = names.find(room);
  return found == names.end() ? None : found->second;
}

// Without StageRegions there is no active room, and the answer is "N/A".
std::string TelemetryNames::OfActiveRoom() {
  const auto regions = CoreServices::Get<StageRegions>();
  return regions ? OfRoom(regions->ActiveRoom()) : None;
}

// Contents bear the name of their template, "mug.content", and all dolls the same one.
std::string TelemetryNames::OfThing(const SceneObject& root) {
  const auto doll = root.GetComponent<CharacterHandler>();
  // A doll is told by its character's ID; one without a character falls through to its object
  // name.
  if (doll && doll->CharacterInstance()) return doll->CharacterInstance()->ID();
  // Without ".content" find gives npos, and substr then keeps the whole name: "mug.content" and
  // "mug" both give "mug".
  return root.Name().substr(0, root.Name().find(".content"));
}

// Ids that parse as a GUID share one name, so they don't each add a new value to the reports.
std::string TelemetryNames::OfItem(const std::string& id) { return Guid::Parse(id) ? "own_design" : id; }

// otherwise replaces a missing text only; one that is there but empty is returned empty.
std::string TextParameter(const FlowParameters& parameters, std::string_view key, std::string otherwise) {
  const auto* text = parameters.Find<std::string>(key);
  return text ? *text : otherwise;
}
