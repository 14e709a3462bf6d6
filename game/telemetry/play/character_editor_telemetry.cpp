// CharacterEditorTelemetry: what a child tries on a doll, and what that wears in the end. On the wardrobe's view.
//
//   "wire": [
//     { "on": "DressUpCarousel.CarouselItemTapped", "call": "/DressUp/CharacterEditorTelemetry.OnCarouselItemTapped" },
//     { "on": "CharacterPreviewRotator.PlayerRotationStarted", "call": "/DressUp/CharacterEditorTelemetry.OnRotated" }
//   ]
#include "game/characters/character_customization_service.h"
#include "game/characters/customization_set.h"
#include "game/characters/designs/clothing_designer_item.h"
#include "game/characters/editor/character_editor_service.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/items/carousel/carousel_item.h"
#include "game/scene/theatre/stage_view.h"
#include "game/telemetry/play/events.h"
#include "game/telemetry/play/first_use.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/flow/view_events.h"
#include "input/pointer_event.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"

// Follows one visit to the dressing view. OpenView prepares the pending CloseDressUpEvent, taps
// and rotations are gathered in fields, and Report completes the event and logs it. A visit is
// reported in one of two ways: through CloseView, or when the room's StageView closes behind a
// loading screen.
class CharacterEditorTelemetry : public ViewComponent {
  DESCRIBED;

 public:
  void OpenView(const FlowParameters& parameters) override;
  void CloseView(const FlowParameters& parameters) override;
  void OnCarouselItemTapped(Ref<ICarouselItem> item, const PointerPtr&);
  void OnRotated() { _isCharacterRotationUsed = true; }

 protected:
  void OnWake() override {
    GameEventDispatcher::AddEventHandler<ViewGameEvent>(this, &CharacterEditorTelemetry::OnViewGameEvent);
  }

 private:
  void OnViewGameEvent(const ViewGameEvent& event);
  void Remember();
  void Report(const FlowParameters& parameters);
  static void CountNewClothes(CustomUserPropertyService& counters, const std::string& character);

  bool _isLeavingRoom = false;  // for where clothes are made: the room closes, and takes this view along
  // This flag, the character and the duration are a snapshot made by Remember. Report uses them
  // instead of asking the editor, which may be gone by then.
  bool _hasChanges = false;
  std::string _character;
  float _timeViewOpened = 0;
  int32_t _duration = 0;
  // Empty until a first piece is tapped.
  std::string _lastAppliedClothes;
  NameSet _clothesPreviewed;
  bool _isCharacterRotationUsed = false;
};

TYPE(CharacterEditorTelemetry, "Vantor.VIX.Telemetry.Behaviours.CharacterEditorTelemetry") {
  type.Base<ViewComponent>();
  type.Method("OnCarouselItemTapped", &CharacterEditorTelemetry::OnCarouselItemTapped);
  type.Method("OnRotated", &CharacterEditorTelemetry::OnRotated);
}

void CharacterEditorTelemetry::OpenView(const FlowParameters& parameters) {
  _timeViewOpened = Time::Now();
  if (const auto screens = CoreServices::Get<ILoadingScreensService>()) {
    screens->LoadingScreenShown.Add(this, [this] {
      // Taken as the loading screen appears, while the editor can still be asked; the closing of
      // the room comes too late for it.
      Remember();
      _isLeavingRoom = true;
    });
    screens->LoadingScreenHidden.Add(this, [this] { _isLeavingRoom = false; });  // it could not be saved
  }
  const auto events = CoreServices::Get<EventService>();
  if (!events) return;
  // Get creates the event if none is pending. Report later fetches the same one, so the entry
  // point and the character set here are still in it.
  auto& event = events->Get<CloseDressUpEvent>();
  event.SetEntryPoint("room", TelemetryNames::OfActiveRoom());
  event.SetCharacter(parameters);
}

void CharacterEditorTelemetry::OnCarouselItemTapped(Ref<ICarouselItem> item, const PointerPtr&) {
  // A tap without an item leaves the last choice as it was.
  if (!item) return;
  _lastAppliedClothes = TelemetryNames::OfItem(item->Id());
  // The set holds each name once: tapping a hat, a scarf and the hat again gives two previews,
  // with the hat as the last applied.
  _clothesPreviewed.insert(_lastAppliedClothes);
}

// Only the room knows what has changed.
void CharacterEditorTelemetry::Remember() {
  const auto editor = CoreServices::Get<ICharacterEditorService>();
  _hasChanges = editor && editor->HasChanges();
  // The cast drops the fraction, so 12.9 becomes 12.
  _duration = int32_t(Time::Now() - _timeViewOpened);
  _character = editor ? editor->CharacterID() : "";
}

void CharacterEditorTelemetry::OnViewGameEvent(const ViewGameEvent& event) {
  // All conditions must hold: a loading screen has announced the departure, a view has closed, and
  // that view is the room's own StageView. Other views that close meanwhile do not end the visit.
  if (_isLeavingRoom && event.EventType == ViewEventType::ViewClosed && event.View.As<StageView>())
    Report({{"ACTION", "GO_TO_CLOTHING_DESIGNER"}});
}

void CharacterEditorTelemetry::CloseView(const FlowParameters& parameters) {
  Remember();
  Report(parameters);
}

void CharacterEditorTelemetry::Report(const FlowParameters& parameters) {
  // Cleared first, so another StageView that closes afterwards does not report this visit again.
  _isLeavingRoom = false;
  const auto counters = CoreServices::Get<CustomUserPropertyService>();
  // The lasting counters move only if the outfit has changed, whereas the event below is logged
  // for unchanged visits too.
  if (_hasChanges && counters) {
    FirstUse::CountCostume(*counters, _character);
    CountNewClothes(*counters, _character);
  }
  const auto events = CoreServices::Get<EventService>();
  if (!events) return;
  auto& event = events->Get<CloseDressUpEvent>();
  event.SetDuration(_duration);
  event.SetCloseReason(parameters);
  // Holds at most one name, that of the last tap, while the previews hold each piece that was
  // tried.
  event.SetClothesApplied(_lastAppliedClothes.empty() ? NameSet() : NameSet{_lastAppliedClothes});
  event.SetClothesPreviewed(_clothesPreviewed);
  event.SetCharacterRotationUsed(_isCharacterRotationUsed);
  event.SetClothingChanged(_hasChanges);
  events->LogEvent<CloseDressUpEvent>();
}

// However many pieces are new, a visit counts once.
void CharacterEditorTelemetry::CountNewClothes(CustomUserPropertyService& counters, const std::string& character) {
  // A null key means that the character has no counter. That is logged as an error, and nothing is
  // counted.
  const char* key = FirstUse::ClothesKey(character);
  if (!key) return Log::Error("Missing character entry. Please fix.");
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  const Ref<CustomizationSet> outfit = outfits ? outfits->GetCurrentCustomizationSet(character) : nullptr;
  if (!outfit) return;
  bool hasNew = false;
  for (const auto& piece : outfit->Customizations()) {
    // Pieces made in the clothing designer are left out here, because ClothingDesignerTelemetry
    // already counts them under the same key when they are finished.
    if (piece->CustomData.Find(ClothingDesignerItem::CustomDataKey)) continue;
    // The |= operator asks IsNew about each remaining piece even after one was new, which a
    // short-circuiting || would not. Pieces with a SetID are asked about by that ID, so all parts
    // of one set share a single name.
    hasNew |= FirstUse::IsNew(std::string(key) + "_" + (piece->SetID.empty() ? piece->ID : piece->SetID));
  }
  if (hasNew) counters.IncrementIntValue(key, 1);
}
