// DollhouseRoomTelemetry: which rooms a child enters and leaves, and what it has done in each. On the view of a floor.
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/regions/stage_regions.h"
#include "game/interaction/solvers/anchoring_solver.h"
#include "game/scene/contexts/stage_contexts.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/stage_characters/solvers/character_solver.h"
#include "game/telemetry/play/counters.h"
#include "game/telemetry/play/deeds.h"
#include "game/telemetry/play/events.h"
#include "game/telemetry/play/loading_time_service.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/flow/view.h"
#include "loop/time.h"
#include "object/type.h"

// Logs an event when a child enters a room and another when it leaves, with a tally of what it did
// in between. OpenView only notes where the child came from; once the loading screen is hidden,
// the enter event is logged, a Visit begins and the handlers that fill it are added. Gliding to
// another room closes one Visit and begins the next under the same handlers, while CloseView ends
// the last and removes them. The combinations come from the counter shared with the rest of the
// telemetry, as a difference between two readings.
class DollhouseRoomTelemetry : public ViewComponent {
 public:
  void OpenView(const FlowParameters& parameters) override;
  void CloseView(const FlowParameters& parameters) override;
  void LoseFocus(const FlowParameters& parameters) override;

 protected:
  void OnStart() override;

 private:
  // The defaults are the start of a visit: making a new one reads the clock and the combination
  // counter and clears the rest, so assigning Visit() is a full reset.
  struct Visit {
    float Since = Time::Now();
    int32_t Combinations = CombinationsSoFar();
    int32_t HeldItems = 0, Food = 0, DressUps = 0, Taps = 0, Spawns = 0, Objects = 0, Characters = 0;
    NameSet Held, Anchored;
  };
  static int32_t CombinationsSoFar();

  void OnLoadingScreenHidden();
  void OnRoomChanged(const Tag& from, const Tag& to);
  void Leave(const std::string& room, const std::string& reason, const std::string& to);
  void OnSolver(const SolverGameEvent& event);
  void OnDragAndDrop(const DragAndDropGameEvent& event);

  std::string _enterReason, _enterReasonDetails;
  std::optional<Visit> _visit;  // none: the child has not seen the room yet, or has left it
};

TYPE(DollhouseRoomTelemetry, "Vantor.VIX.Telemetry.Behaviours.DollhouseRoomTelemetry") { type.Base<ViewComponent>(); }

namespace {
using Way = std::pair<std::string, std::string>;  // reason, place

// A missing or unlisted key gives N/A for both reason and place, so the events are still logged.
Way WayOf(const std::map<std::string, Way>& ways, const std::string& key) {
  const auto found = ways.find(key);
  return found == ways.end() ? Way("N/A", "N/A") : found->second;
}

// Its own drag would begin on itself; else something else has handed it out.
bool IsSpawned(const DragAndDropGameEvent& event) {
  const PointerPtr& finger = event.PointerEventData;
  // Trays, simulated touches and drags without a finger are ruled out first. What remains is
  // spawned if the press hit an object that is not part of the dragged thing.
  if (event.CreatedFromTray || event.SimulatedStartTouch || !ChildsDeeds::IsFinger(finger)) return false;
  return finger->PressHit.Object && !finger->PressHit.Object->IsBelow(*event.SceneObjectDragged);
}
}  // namespace

int32_t DollhouseRoomTelemetry::CombinationsSoFar() {
  const auto counters = CoreServices::Get<CustomUserPropertyService>();
  // Without the service both readings are 0, and so is their difference in Leave.
  return counters ? counters->GetIntValue(CustomUserPropertyKeys::TotalCombinations) : 0;
}

void DollhouseRoomTelemetry::OnStart() {
  // Connected from the start, even while no visit is on, which is why OnRoomChanged checks _visit
  // itself.
  if (const auto regions = CoreServices::Get<StageRegions>())
    regions->ActiveRoomChanged.Add(this, &DollhouseRoomTelemetry::OnRoomChanged);
}

// ---- In and out ----

void DollhouseRoomTelemetry::OpenView(const FlowParameters& parameters) {
  static const std::map<std::string, Way> ways = {{"CLOTHING_DESIGNER", {"activity_end", "clothing_maker"}},
                                                  {"MAIN_MENU", {"main_menu", "main_menu"}},
                                                  {"MAIN_FLOOR", {"elevator", "corridor_mainfloor"}},
                                                  {"DORMROOM", {"elevator", "corridor_dormroom"}}};
  std::tie(_enterReason, _enterReasonDetails) = WayOf(ways, TextParameter(parameters, "FROM"));
  // The child sees nothing of the room behind the loading screen, so the time of the visit must
  // not run yet.
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenHidden.Add(this, &DollhouseRoomTelemetry::OnLoadingScreenHidden);
}

void DollhouseRoomTelemetry::OnLoadingScreenHidden() {
  // Once for each opening: a later loading screen would otherwise begin another visit and add the
  // handlers below a second time.
  if (const auto screens = CoreServices::Get<ILoadingScreensService>()) screens->LoadingScreenHidden.RemoveAll(this);
  const auto events = CoreServices::Get<EventService>();
  const auto times = CoreServices::Get<LoadingTimeService>();
  // Then no visit begins and no handlers are added, which CloseView recognises by the empty
  // _visit.
  if (!events) return;
  auto& event = events->Get<EnterRoomEvent>();
  event.SetRoomName(TelemetryNames::OfActiveRoom());
  event.SetEnterReason(_enterReason);
  event.SetEnterReasonDetails(_enterReasonDetails);
  if (times) event.SetLoadingTime(times->DisplayedDuration);
  events->LogEvent<EnterRoomEvent>();

  // Must come before the handlers, since they use _visit without checking it.
  _visit = Visit();
  GameEventDispatcher::AddEventHandler<SolverGameEvent>(this, &DollhouseRoomTelemetry::OnSolver);
  GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &DollhouseRoomTelemetry::OnDragAndDrop);
  GameEventDispatcher::AddEventHandler<ConsumableGameEvent>(this, [this] { ++_visit->Food; });
}

void DollhouseRoomTelemetry::CloseView(const FlowParameters& parameters) {
  static const std::map<std::string, Way> ways = {{"GO_TO_CLOTHING_DESIGNER", {"activity_start", "clothing_maker"}},
                                                  {"GO_TO_MAIN_MENU", {"main_menu", "main_menu"}},
                                                  {"GO_TO_MAIN_FLOOR", {"elevator", "corridor_mainfloor"}},
                                                  {"GO_TO_DORMROOM", {"elevator", "corridor_dormroom"}}};
  // The view may close before the loading screen is hidden. Then no visit may begin any more, and
  // there is none to leave.
  if (const auto screens = CoreServices::Get<ILoadingScreensService>()) screens->LoadingScreenHidden.RemoveAll(this);
  if (!_visit) return;
  const auto [reason, to] = WayOf(ways, TextParameter(parameters, "ACTION"));
  // Leave still reads _visit, so the reset comes after it. The handlers have to go along with the
  // visit, or the next event would reach into an empty one.
  Leave(TelemetryNames::OfActiveRoom(), reason, to);
  _visit.reset();
  GameEventDispatcher::Channel<SolverGameEvent>().RemoveAll(this);
  GameEventDispatcher::Channel<DragAndDropGameEvent>().RemoveAll(this);
  GameEventDispatcher::Channel<ConsumableGameEvent>().RemoveAll(this);
}

// The view has glided on.
void DollhouseRoomTelemetry::OnRoomChanged(const Tag& from, const Tag& to) {
  const auto events = CoreServices::Get<EventService>();
  // Coming from something that is no room leaves nothing to report, and the visit under way simply
  // goes on.
  if (!_visit || !events || !TelemetryNames::IsRoom(from)) return;
  const auto contexts = CoreServices::Get<IStageContextService>();
  const std::string reason = contexts && contexts->IsActive({"FTUX"}) ? "ftux" : "scroll";
  // The old visit is reported before the last line replaces it. One reason serves both events: the
  // exit names the new room, the entry names the old one.
  Leave(TelemetryNames::OfRoom(from), reason, TelemetryNames::OfRoom(to));
  auto& event = events->Get<EnterRoomEvent>();
  event.SetRoomName(TelemetryNames::OfRoom(to));
  event.SetEnterReason(reason);
  event.SetEnterReasonDetails(TelemetryNames::OfRoom(from));
  // Gliding shows no loading screen, so there was nothing to wait for.
  event.SetLoadingTime(0);
  events->LogEvent<EnterRoomEvent>();
  _visit = Visit();
}

void DollhouseRoomTelemetry::Leave(const std::string& room, const std::string& reason, const std::string& to) {
  const auto events = CoreServices::Get<EventService>();
  if (!events) return;
  auto& event = events->Get<ExitRoomEvent>();
  event.SetRoomName(room);
  event.SetExitReason(reason);
  event.SetExitedTo(to);
  // The fraction is cut off, not rounded: 12.9 is reported as 12.
  event.SetDuration(int32_t(Time::Now() - _visit->Since));
  event.SetHeldItems(_visit->Held, _visit->HeldItems);
  event.SetCharactersAnchoredItems(_visit->Anchored);
  event.SetFoodConsumed(_visit->Food);
  event.SetDressUpVisits(_visit->DressUps);
  event.SetPlacements(_visit->Objects, _visit->Characters);
  event.SetObjectsSpawned(_visit->Spawns);
  event.SetObjectsTapped(_visit->Taps);
  // With 40 on entering and 43 on leaving, 3 were made during this visit.
  event.SetCombinations(CombinationsSoFar() - _visit->Combinations);
  events->LogEvent<ExitRoomEvent>();
}

// ---- Meanwhile ----

void DollhouseRoomTelemetry::LoseFocus(const FlowParameters& parameters) {
  // Going to the character editor does not end the visit: its time and tallies run on.
  if (_visit && TextParameter(parameters, "ACTION") == "GO_TO_CHARACTER_EDITOR") ++_visit->DressUps;
}

void DollhouseRoomTelemetry::OnDragAndDrop(const DragAndDropGameEvent& event) {
  if (event.Status == DragAndDropStatus::Tapped) ++_visit->Taps;
  if (event.Status == DragAndDropStatus::DragStart && IsSpawned(event)) ++_visit->Spawns;
}

void DollhouseRoomTelemetry::OnSolver(const SolverGameEvent& event) {
  if (!ChildsDeeds::IsPutDown(event)) return;
  const SceneObject& thing = *event.DraggedObject;
  const bool isCharacter = HasTag(thing, CharacterTags::Character);
  // After a failed drop the holder is not looked up, so hands and seats are told only for drops
  // that succeeded.
  const Ref<IAnchor> anchor = event.ConfirmSuccess ? HolderOf(thing) : nullptr;
  if (event.Acting<CharacterSolver>()) {
    const std::string hand = anchor ? anchor->ID() : "";
    // Whatever a character takes in another way than by hand is not counted, neither as held nor
    // as placed.
    if (hand != "LeftHandAnchor" && hand != "RightHandAnchor" && hand != "TwoHandAnchor") return;
    _visit->Held.insert(TelemetryNames::OfThing(thing));
    ++_visit->HeldItems;
  } else if (!event.Solver || event.Acting<IPlacementSolver>()) {
    ++(isCharacter ? _visit->Characters : _visit->Objects);
    if (!isCharacter || !anchor || !event.Acting<AnchoringSolver>()) return;
    const Ref<SceneObject> seat = ThingOf(*anchor);
    // A character on an anchor is told by the thing the anchor belongs to, or by the ID of the
    // anchor if there is no such thing.
    _visit->Anchored.insert(seat ? TelemetryNames::OfThing(*seat) : anchor->ID());
  }
}
