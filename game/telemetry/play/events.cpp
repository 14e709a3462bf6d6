/*
 * Turns flow parameters into the names that the play events report. The setters read them through
 * TextParameter; places and reasons then go through a table, while a character is just put in
 * lower case. An unlisted entry point is reported as N/A, but an unlisted exit point or close
 * reason goes out as it came, so a new one shows up under its raw name.
 */
#include "game/telemetry/play/events.h"

#include <algorithm>
#include <map>

#include "game/ui/flow/flow_parameters.h"

namespace {
using Translations = std::map<std::string, std::string>;

std::string Translate(const Translations& names, const std::string& text, const std::string& otherwise) {
  const auto found = names.find(text);
  return found == names.end() ? otherwise : found->second;
}
}  // namespace

void PlayEvent::LowerOr(const char* name, std::string id, const char* ifEmpty) {
  // Just the ASCII letters A to Z change, whatever the locale: "Howlina" becomes "howlina".
  // ifEmpty is passed on unchanged.
  std::ranges::transform(id, id.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
  TextOr(name, id, ifEmpty);
}

void CloseMainMenuEvent::SetEntryPoint(const FlowParameters& parameters) {
  // The empty key matches a FROM that is given but empty; a missing one arrives as "N/A" and stays
  // so.
  static const Translations places = {{"", "game_start"},  // it is the first screen
                                      {"SPLASH", "game_start"},
                                      {"LANDING_PAGE", "game_start"},
                                      {"CLOTHING_DESIGNER", "clothing_maker"},
                                      {"INTRO_NARRATIVE", "intro_narrative"}};
  const std::string room = TextParameter(parameters, "FROM_ROOM_ID");
  const std::string from = TextParameter(parameters, "FROM", "N/A");
  // A given room wins over FROM, even when OfRoom has no name for it and answers N/A.
  Text("entry_point", room.empty() ? Translate(places, from, "N/A") : TelemetryNames::OfRoom(Tag(room)));
}

void CloseMainMenuEvent::SetExitPoint(const FlowParameters& parameters) {
  static const Translations places = {{"GO_TO_CLOTHING_DESIGNER", "clothing_maker"},
                                      {"MainFloor_Kitchen", "kitchen"},
                                      {"MainFloor_Gloamery", "gloamery"},
                                      {"DormRoom_Howlina", "howlina_room"},
                                      {"DormRoom_Velvetine", "velvetine_room"},
                                      {"DormRoom_Boltessa", "boltessa_room"}};
  // SPAWN_POINT wins over ACTION, and "N/A" stands in when both are missing.
  const std::string place = TextParameter(parameters, "SPAWN_POINT", TextParameter(parameters, "ACTION", "N/A"));
  Text("exit_point", Translate(places, place, place));
}

void CloseDressUpEvent::SetCloseReason(const FlowParameters& parameters) {
  static const Translations reasons = {{"GO_TO_CLOTHING_DESIGNER", "clothing_maker_button"},
                                       {"CLOSE", "confirm_button"}};
  const std::string action = TextParameter(parameters, "ACTION", "N/A");
  Text("close_reason", Translate(reasons, action, action));
}

void CloseDressUpEvent::SetCharacter(const FlowParameters& parameters) {
  LowerOr("character", TextParameter(parameters, "SUBJECT"), "n/a");
}
