// What comes out of the trays at the lower edge of a room.
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/scene/contexts/stage_contexts.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "game/telemetry/play/counters.h"
#include "game/telemetry/play/deeds.h"
#include "game/telemetry/play/events.h"
#include "game/ui/buttons/vui_button.h"
#include "game/ui/flow/view_events.h"
#include "game/ui/panels/state_panel.h"
#include "loop/time.h"
#include "object/type.h"

// Reports each visit to one tray when it ends: what was taken out, and why it was closed.
//
//   "CloseTrayTelemetry": { "TrayName": "characters", "MapButton": "/Canvas/SafeArea/Map" }
class CloseTrayTelemetry : public Component {
  DESCRIBED;

 public:
  void OnTrayButtonClicked();
  // This and the next method only note the reason. The report follows when the panel has finished
  // hiding, so a later reason replaces an earlier one.
  void OnCloseClicked() { _exitReason = "close_button"; }
  void OnSceneObjectInteracted() { _exitReason = "scene_object_tapped"; }
  void OnTransitionComplete(Ref<StatePanel>, const std::string& transition) {
    // Other transitions of the panel are ignored; the visit lasts until it is fully hidden.
    if (transition == "Hidden") OnTrayClosed();
  }
  void OnTrayClosed() { Report(TelemetryNames::OfActiveRoom()); }

 protected:
  void OnWake() override;
  void OnStart() override;

 private:
  void Report(const std::string& room);
  void ReportAs(const char* reason, const std::string& room);
  void OnDragAndDrop(const DragAndDropGameEvent& event);
  void OnSolver(const SolverGameEvent& event);
  void OnView(const ViewGameEvent& event);

  Ref<VUIButton> _mapButton;
  std::string _trayName = "N/A";

  // True from the click on the tray's button until the report, which makes sure that each visit is
  // reported once.
  bool _isTrayShown = false;
  float _openSince = 0;
  std::string _exitReason = "N/A";
  // The two count different things: dragged is whatever is newly taken out, placed is dolls only.
  // A mug raises the first and not the second.
  int32_t _draggedCount = 0, _placedCount = 0;
  // Names, each once: two dolls of one name make one entry here, but two in _placedCount.
  NameSet _placedObjects;
  // Judges both the drag events and the solver events of this component, so both handlers must ask
  // the same object.
  ChildsDeeds::Newcomer _newcomer;
};

// Counts each doll that a child takes out of a tray.
class CharacterPlacedTelemetry : public Component {
 protected:
  void OnEnabled() override {
    GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &CharacterPlacedTelemetry::OnDragAndDrop);
  }
  void OnDisabled() override {
    GameEventDispatcher::RemoveEventHandler<DragAndDropGameEvent>(this, &CharacterPlacedTelemetry::OnDragAndDrop);
  }

 private:
  void OnDragAndDrop(const DragAndDropGameEvent& event);
  ChildsDeeds::Newcomer _newcomer;
};

// Content sets the fields under these names, as in the example above the class, so a changed
// string no longer matches what has been authored.
TYPE(CloseTrayTelemetry, "Vantor.VIX.Telemetry.Behaviours.CloseTrayTelemetry") {
  type.Base<Component>();
  type.Field("MapButton", &CloseTrayTelemetry::_mapButton);
  type.Field("TrayName", &CloseTrayTelemetry::_trayName);
  type.Method("OnTrayButtonClicked", &CloseTrayTelemetry::OnTrayButtonClicked);
  type.Method("OnCloseClicked", &CloseTrayTelemetry::OnCloseClicked);
  type.Method("OnSceneObjectInteracted", &CloseTrayTelemetry::OnSceneObjectInteracted);
  type.Method("OnTransitionComplete", &CloseTrayTelemetry::OnTransitionComplete);
  type.Method("OnTrayClosed", &CloseTrayTelemetry::OnTrayClosed);
}
TYPE(CharacterPlacedTelemetry, "Vantor.VIX.Telemetry.Behaviours.CharacterPlacedTelemetry") { type.Base<Component>(); }

void CloseTrayTelemetry::OnWake() {
  GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &CloseTrayTelemetry::OnDragAndDrop);
  GameEventDispatcher::AddEventHandler<SolverGameEvent>(this, &CloseTrayTelemetry::OnSolver);
  GameEventDispatcher::AddEventHandler<ViewGameEvent>(this, &CloseTrayTelemetry::OnView);
}

void CloseTrayTelemetry::OnStart() {
  // Leaving by the map button reports at once, while the active room is still the one of the
  // visit.
  if (_mapButton) _mapButton->Released.Add(this, [this] { ReportAs("map", TelemetryNames::OfActiveRoom()); });
  if (const auto regions = CoreServices::Get<StageRegions>())
    regions->ActiveRoomChanged.Add(
        this, [this](const Tag& from, const Tag&) { ReportAs("scroll", TelemetryNames::OfRoom(from)); });
  if (const auto contexts = CoreServices::Get<IStageContextService>())
    contexts->ContextChanged.Add(this, [this](const StageContext& context, ContextChangeType change) {
      // Only notes the reason, like a click on the close button.
      if (change == ContextChangeType::Exited && context.ID == "VantorNetwork_MoreApps") _exitReason = "store";
    });
}

// Begins a visit from nothing. Report leaves the counts and names as they are, and the drag and
// solver handlers also count while no tray is open, so without this reset old numbers would slip
// into the new visit.
void CloseTrayTelemetry::OnTrayButtonClicked() {
  _isTrayShown = true;
  _openSince = Time::Now();
  _exitReason = "N/A";
  _draggedCount = _placedCount = 0;
  _placedObjects.clear();
}

void CloseTrayTelemetry::ReportAs(const char* reason, const std::string& room) {
  // With no visit open, a change of room or the map button must not report anything.
  if (!_isTrayShown) return;
  _exitReason = reason;
  Report(room);
}

void CloseTrayTelemetry::Report(const std::string& room) {
  const auto events = CoreServices::Get<EventService>();
  // The flag falls even if there is no event service, because the exchange is evaluated first.
  // After "map" or "scroll" has reported, the hiding of the panel calls this again, finds false
  // and sends no second event.
  if (!std::exchange(_isTrayShown, false) || !events) return;
  // Get gives a reference to the service's event, and LogEvent is told only the type. So all
  // values have to be set on this very object before the call.
  auto& event = events->Get<CloseTrayEvent>();
  event.SetTrayName(_trayName);
  event.SetDuration(Time::Now() - _openSince);
  event.SetExitReason(_exitReason);
  event.SetObjectsPlaced(_placedObjects);
  event.SetObjectsDraggedNum(_draggedCount);
  event.SetObjectsPlacedNum(_placedCount);
  event.SetRoomName(room);
  events->LogEvent<CloseTrayEvent>();
}

void CloseTrayTelemetry::OnDragAndDrop(const DragAndDropGameEvent& event) {
  if (_newcomer.IsTaken(event)) ++_draggedCount;
  // A tray also closes for what a finger takes up in the room.
  const bool isOfRoom = !event.CreatedFromTray && !event.SimulatedStartTouch;
  // Only the start of a drag by a finger sets the reason; the report still waits for the panel.
  // Things that come from a tray or from a simulated touch don't count as touching the room.
  if (isOfRoom && event.Status == DragAndDropStatus::DragStart && ChildsDeeds::IsFinger(event.PointerEventData))
    OnSceneObjectInteracted();
}

void CloseTrayTelemetry::OnSolver(const SolverGameEvent& event) {
  // IsPlaced is asked first, so _newcomer sees every solver event, also those of things that
  // aren't dolls.
  if (!_newcomer.IsPlaced(event) || !HasTag(*event.DraggedObject, CharacterTags::Character)) return;
  _placedObjects.insert(TelemetryNames::OfThing(*event.DraggedObject));
  ++_placedCount;
}

void CloseTrayTelemetry::OnView(const ViewGameEvent& event) {
  // A reason noted before the wardrobe opened no longer holds, so it is taken back.
  if (event.EventType == ViewEventType::ViewOpened && event.View->Key == "DRESS_UP") _exitReason = "N/A";
}

void CharacterPlacedTelemetry::OnDragAndDrop(const DragAndDropGameEvent& event) {
  const auto counters = CoreServices::Get<CustomUserPropertyService>();
  // As with the trays, IsTaken comes first and sees each event, even if there is no counter
  // service or the thing is no doll.
  if (!_newcomer.IsTaken(event) || !counters || !HasTag(*event.SceneObjectDragged, CharacterTags::Character)) return;
  counters->IncrementIntValue(CustomUserPropertyKeys::SessionCharacters, 1);
  counters->IncrementIntValue(CustomUserPropertyKeys::TotalCharacters, 1);
  const std::string doll = Upper(TelemetryNames::OfThing(*event.SceneObjectDragged));
  // One counter for each doll beside the two sums: "Glacia" is counted under the prefix with
  // "GLACIA" behind it.
  counters->IncrementIntValue(CustomUserPropertyKeys::TotalNbCharacterPlacedCharacterPrefix + doll, 1);
}
