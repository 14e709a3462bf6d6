/*
 * Gives the events of play typed setters that turn values into text properties under fixed keys.
 * They all end in PlayEvent::Text, so numbers, flags and lists are reported as text too. A setter
 * neither checks its value nor logs the event, and one that is not called adds nothing. The word
 * for "nothing" differs from key to key ("empty", "N/A", "n/a", "none_selected"), so look at the
 * setter before comparing reports.
 */
#pragma once
// The events of play: a name each, and what it tells. Who fills one over a while takes it from the EventService:
//
//   if (const auto events = CoreServices::Get<EventService>()) {
//     events->Get<EnterRoomEvent>().SetRoomName("kitchen");
//     events->LogEvent<EnterRoomEvent>();
//   }
//
// Each name must stand in assets/Configs/Amplitude.json too.
#include <string>
#include <vector>

#include "game/core/values/texts.h"
#include "game/telemetry/event_service.h"
#include "game/telemetry/play/names.h"

// Formats values in one place, so that a flag or a list is spelt alike in each event built on it.
class PlayEvent : public Vantor::Telemetry::Event {
 protected:
  // The text is taken by value and moved on, so a temporary such as the result of to_string is not
  // copied here.
  void Text(const char* name, std::string text) { AddProperty(name, std::move(text)); }
  // ifEmpty must not be null: it is made into a std::string as soon as the text is empty.
  void TextOr(const char* name, const std::string& text, const char* ifEmpty) {
    Text(name, text.empty() ? ifEmpty : text);
  }
  void LowerOr(const char* name, std::string id, const char* ifEmpty);
  // Zero and negative numbers go out as they are; no number stands for "unknown" here.
  void Number(const char* name, int32_t number) { Text(name, std::to_string(number)); }
  // Spelt in capitals, unlike the "True" and "False" of the launch properties.
  void Flag(const char* name, bool flag) { Text(name, flag ? "TRUE" : "FALSE"); }
  // Works for whatever Joined accepts, here a NameSet or a vector. The names "mug" and "spoon"
  // become "mug,spoon", so a name with a comma in it would read as two.
  template <class List>
  void Names(const char* name, const List& names, const char* ifEmpty) {
    TextOr(name, Joined(names, ","), ifEmpty);
  }
};

// MainMenuTelemetry fills this at two moments: the entry point when the view opens, the rest when
// it closes, just before logging.
class CloseMainMenuEvent : public PlayEvent {
 public:
  std::string EventName() const override { return "CloseMainMenu"; }
  // The float goes to NumberText uncut, whereas the durations of the tray and the clothing maker
  // are cut to whole seconds first.
  void SetDuration(float seconds) { Text("duration", NumberText(seconds)); }
  void SetEntryPoint(const FlowParameters& parameters);
  void SetExitPoint(const FlowParameters& parameters);
  // The key differs from the "loading_time" of the rooms and the clothing maker.
  void SetLoadingTime(int32_t seconds) { Number("loading_time_to_menu", seconds); }
};

class EnterRoomEvent : public PlayEvent {
 public:
  std::string EventName() const override { return "EnterRoom"; }
  // Taken as it is: the caller passes the reported name, such as "kitchen", not the tag of a
  // region.
  void SetRoomName(const std::string& name) { Text("room_name", name); }
  void SetEnterReason(const std::string& reason) { Text("enter_reason", reason); }
  void SetEnterReasonDetails(const std::string& details) { Text("enter_reason_details", details); }
  void SetLoadingTime(int32_t seconds) { Number("loading_time", seconds); }
};

// The counts are totals that the caller has gathered during the visit; nothing is added up here.
class ExitRoomEvent : public PlayEvent {
 public:
  std::string EventName() const override { return "ExitRoom"; }
  void SetDuration(int32_t seconds) { Number("duration", seconds); }
  void SetRoomName(const std::string& name) { Text("room_name", name); }
  void SetExitReason(const std::string& reason) { Text("exit_reason", reason); }
  void SetExitedTo(const std::string& place) { Text("exited_to", place); }
  // The count is the caller's own and is not derived from the names, so the two need not agree.
  void SetHeldItems(const NameSet& things, int32_t count) {
    Names("list_item_character_held", things, "empty");
    Number("nb_objects_held", count);
  }
  void SetCharactersAnchoredItems(const NameSet& things) { Names("list_item_character_anchor", things, "empty"); }
  void SetFoodConsumed(int32_t count) { Number("nb_food_consumed", count); }
  void SetDressUpVisits(int32_t count) { Number("nb_dress_up_visits", count); }
  void SetCombinations(int32_t count) { Number("nb_combinations_created", count); }
  // Both counts are set by one call, so neither is reported without the other.
  void SetPlacements(int32_t objects, int32_t characters) {
    Number("nb_objects_placed", objects);
    Number("nb_character_placed", characters);
  }
  void SetObjectsSpawned(int32_t count) { Number("nb_objects_spawned", count); }
  void SetObjectsTapped(int32_t count) { Number("nb_object_tapped", count); }
};

class CloseTrayEvent : public PlayEvent {
 public:
  std::string EventName() const override { return "CloseTray"; }
  // The cast drops the fraction: 5.9 seconds are reported as "5", and 0.8 as "0".
  void SetDuration(float seconds) { Number("duration", int32_t(seconds)); }
  void SetTrayName(const std::string& name) { Text("tray_name", name); }
  void SetExitReason(const std::string& reason) { Text("exit_reason", reason); }
  // No names at all are reported as "empty"; the number of placed objects has to be set
  // separately.
  void SetObjectsPlaced(const NameSet& names) { Names("list_objects_placed", names, "empty"); }
  void SetObjectsDraggedNum(int32_t count) { Number("nb_objects_dragged", count); }
  void SetObjectsPlacedNum(int32_t count) { Number("nb_objects_placed", count); }
  void SetRoomName(const std::string& name) { Text("room_name", name); }
};

class CombinationCompletedEvent : public PlayEvent {
 public:
  std::string EventName() const override { return "CompletedCombination"; }
  // The order is kept as given, so the same pair the other way round makes a different report.
  void SetIngredients(const std::string& first, const std::string& second) {
    Text("ingredient_1", first);
    Text("ingredient_2", second);
  }
  void SetMergeType(const std::string& type) { Text("merge_type", type); }
  void SetCombinationResult(const std::string& result) { Text("combination_result", result); }
};

// LayeringStationTelemetry fills this in two steps: station, receptacle, added layer, maximum and
// the count before when pouring starts, the count after and the unique layers when it ends. It is
// logged at the end.
class TriggerLayeringStationEvent : public PlayEvent {
 public:
  std::string EventName() const override { return "TriggerLayeringStation"; }
  // The id keeps its case, and an empty one becomes "N/A" in capitals.
  void SetStation(const std::string& id) { TextOr("station", id, "N/A"); }
  void SetReceptacle(const std::string& id) { TextOr("receptacle", id, "N/A"); }
  void SetLayersBeforeNumber(int32_t count) { Number("nb_layers_before", count); }
  // Unlike station and receptacle, the layer is put in lower case, and so is its word for nothing:
  // "Milk" gives "milk", an empty id "n/a".
  void SetLayerAdded(const std::string& layer) { LowerOr("layer_added", layer, "n/a"); }
  void SetLayersMax(int32_t count) { Number("layers_max", count); }
  void SetLayersAfterNumber(int32_t count) { Number("nb_layers_after", count); }
  void SetLayersUnique(int32_t count) { Number("layers_unique", count); }
};

class CloseDressUpEvent : public PlayEvent {
 public:
  std::string EventName() const override { return "CloseDressUp"; }
  void SetDuration(int32_t seconds) { Number("duration", seconds); }
  // The second key is the singular "entry_point_detail"; StartClothingMakerEvent has the plural. A
  // query over both events must name each.
  void SetEntryPoint(const std::string& entryPoint, const std::string& detail) {
    Text("entry_point", entryPoint);
    Text("entry_point_detail", detail);
  }
  // Reads ACTION, so it needs the parameters the view is closed with.
  void SetCloseReason(const FlowParameters& parameters);
  // Reads SUBJECT; a missing or empty one gives "n/a".
  void SetCharacter(const FlowParameters& parameters);
  void SetClothesApplied(const NameSet& ids) { Names("list_clothes_applied", ids, "empty"); }
  void SetClothesPreviewed(const NameSet& ids) { Names("list_clothes_previewed", ids, "empty"); }
  void SetCharacterRotationUsed(bool isUsed) { Flag("character_rotation_used", isUsed); }
  void SetClothingChanged(bool hasChanged) { Flag("clothing_changed", hasChanged); }
};

class StartClothingMakerEvent : public PlayEvent {
 public:
  std::string EventName() const override { return "StartClothingMaker"; }
  void SetEntryPoint(const std::string& entryPoint) { Text("entry_point", entryPoint); }
  void SetEntryPointDetails(const std::string& details) { Text("entry_point_details", details); }
  // Cut to whole seconds, like the durations of the tray and the clothing maker.
  void SetLoadingTime(float seconds) { Number("loading_time", int32_t(seconds)); }
};

// Its lists are vectors, not NameSets, because order and repeats matter: tapping a, b, a is
// reported as "a,b,a". The numbers beside the lists come from the caller and are not checked
// against them.
class CloseClothingMakerEvent : public PlayEvent {
 public:
  using List = std::vector<std::string>;  // in the order of the taps, with all repeats

  std::string EventName() const override { return "CloseClothingMaker"; }
  void SetDuration(float seconds) { Number("duration", int32_t(seconds)); }
  void SetEntryPoint(const std::string& entryPoint) { Text("entry_point", entryPoint); }
  void SetExitReason(const std::string& reason) { Text("exit_reason", reason); }
  void SetExitStep(const std::string& step) { Text("exti_step", step); }  // as the tables of all reports have it
  void SetBackButtonTappedNumber(int32_t count) { Number("nb_backbutton_tapped", count); }
  void SetRotationUsed(bool isUsed) { Flag("rotation_used", isUsed); }

  // An empty id means that no template was chosen, and is reported with the same word as an empty
  // list of taps.
  void SetTemplateSelected(const std::string& id) { TextOr("template_selected", id, "none_selected"); }
  void SetTemplatesTappedList(const List& ids) { Names("list_templates_tapped", ids, "none_selected"); }
  void SetTemplatesTappedNumber(int32_t count) { Number("nb_templates_tapped", count); }
  void SetTemplatesScrolled(bool isScrolled) { Flag("templates_scrolled", isScrolled); }

  // The four colors have no word for nothing: an empty string goes out as empty text, so the
  // caller passes its own word if it wants one.
  void SetTemplateColorPrimary(const std::string& color) { Text("template_color_primary", color); }
  void SetTemplateColorSecondary(const std::string& color) { Text("template_color_secondary", color); }
  void SetTemplateColorAccent(const std::string& color) { Text("template_color_accent", color); }
  void SetTemplateColorQuad(const std::string& color) { Text("template_color_quad", color); }
  // The caller picks the word for an empty list here, as for patterns and stickers; for templates
  // it is fixed.
  void SetTemplateColorsTappedList(const List& ids, const char* ifEmpty) {
    Names("list_template_colors_tapped", ids, ifEmpty);
  }
  void SetTemplateColorsTappedNumber(int32_t count) { Number("nb_template_colors_tapped", count); }
  void SetTemplateColorsDraggedNumber(int32_t count) { Number("nb_template_colors_dragged", count); }
  void SetTemplateColorsScrolled(bool isScrolled) { Flag("template_colors_scrolled", isScrolled); }

  // Pattern and pattern color have no fallback either, so an empty id is reported as empty text.
  void SetPatternApplied(const std::string& id) { Text("pattern_applied", id); }
  void SetPatternColorApplied(const std::string& color) { Text("pattern_color_applied", color); }
  void SetPatternTappedList(const List& ids, const char* ifEmpty) { Names("list_pattern_tapped", ids, ifEmpty); }
  void SetPatternTappedNumber(int32_t count) { Number("nb_pattern_tapped", count); }
  void SetPatternDraggedNumber(int32_t count) { Number("nb_pattern_dragged", count); }
  // This key has the plural "patterns", while the other pattern keys have the singular.
  void SetPatternScrolled(bool isScrolled) { Flag("patterns_scrolled", isScrolled); }
  void SetPatternColorScrolled(bool isScrolled) { Flag("pattern_color_scrolled", isScrolled); }

  void SetStickersAppliedList(const List& ids, const char* ifEmpty) { Names("list_stickers_applied", ids, ifEmpty); }
  void SetStickersAppliedNumber(int32_t count) { Number("nb_stickers_applied", count); }
  void SetStickersTappedNumber(int32_t count) { Number("nb_stickers_tapped", count); }
  void SetStickersDraggedNumber(int32_t count) { Number("nb_stickers_dragged", count); }
  void SetStickersScrolled(bool isScrolled) { Flag("stickers_scrolled", isScrolled); }

  // Independent of the next flag: setting one does not imply or change the other.
  void SetInventoryFull(bool isFull) { Flag("inventory_full", isFull); }
  void SetInventoryFullReplaced(bool isReplaced) { Flag("inventory_full_replaced", isReplaced); }
};
