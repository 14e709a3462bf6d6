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
#include "game/items/carousel/carousel_item.h"
#include "game/telemetry/play/events.h"
#include "game/telemetry/play/first_use.h"
#include "game/ui/flow/view.h"
#include "input/pointer_event.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"

class CharacterEditorTelemetry : public ViewComponent {
  DESCRIBED;

 public:
  void OpenView(const FlowParameters& parameters) override;
  void CloseView(const FlowParameters& parameters) override;
  void OnCarouselItemTapped(Ref<ICarouselItem> item, const PointerPtr&);
  void OnRotated() { _isCharacterRotationUsed = true; }

 private:
  static void CountNewClothes(CustomUserPropertyService& counters, const std::string& character);

  float _timeViewOpened = 0;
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
  const auto events = CoreServices::Get<EventService>();
  if (!events) return;
  auto& event = events->Get<CloseDressUpEvent>();
  event.SetEntryPoint("room", TelemetryNames::OfActiveRoom());
  event.SetCharacter(parameters);
}

void CharacterEditorTelemetry::OnCarouselItemTapped(Ref<ICarouselItem> item, const PointerPtr&) {
  if (!item) return;
  _lastAppliedClothes = TelemetryNames::OfItem(item->Id());
  _clothesPreviewed.insert(_lastAppliedClothes);
}

void CharacterEditorTelemetry::CloseView(const FlowParameters& parameters) {
  const auto editor = CoreServices::Get<ICharacterEditorService>();
  const auto counters = CoreServices::Get<CustomUserPropertyService>();
  const bool hasChanges = editor && editor->HasChanges();
  if (hasChanges && counters) {
    FirstUse::CountCostume(*counters, editor->CharacterID());
    CountNewClothes(*counters, editor->CharacterID());
  }
  const auto events = CoreServices::Get<EventService>();
  if (!events) return;
  auto& event = events->Get<CloseDressUpEvent>();
  event.SetDuration(int32_t(Time::Now() - _timeViewOpened));
  event.SetCloseReason(parameters);
  event.SetClothesApplied(_lastAppliedClothes.empty() ? NameSet() : NameSet{_lastAppliedClothes});
  event.SetClothesPreviewed(_clothesPreviewed);
  event.SetCharacterRotationUsed(_isCharacterRotationUsed);
  event.SetClothingChanged(hasChanges);
  events->LogEvent<CloseDressUpEvent>();
}

// However many pieces are new, a visit counts once.
void CharacterEditorTelemetry::CountNewClothes(CustomUserPropertyService& counters, const std::string& character) {
  const char* key = FirstUse::ClothesKey(character);
  if (!key) return Log::Error("Missing character entry. Please fix.");
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  const Ref<CustomizationSet> outfit = outfits ? outfits->GetCurrentCustomizationSet(character) : nullptr;
  if (!outfit) return;
  bool hasNew = false;
  for (const auto& piece : outfit->Customizations()) {
    if (piece->CustomData.Find(ClothingDesignerItem::CustomDataKey)) continue;
    hasNew |= FirstUse::IsNew(std::string(key) + "_" + (piece->SetID.empty() ? piece->ID : piece->SetID));
  }
  if (hasNew) counters.IncrementIntValue(key, 1);
}
