// ClothingDesignerTelemetry: how a child makes clothes, step by step, and what comes of it. On the designer's view; it
// finds the trays below it by itself.
//
//   "wire": [{ "on": "CharacterPreviewRotator.PlayerRotationStarted",
//              "call": "/ClothingDesigner/ClothingDesignerTelemetry.OnRotationUsed" }]
#include <algorithm>

#include "canvas/scroll_view.h"
#include "game/characters/character_instance.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/core/services/core_services.h"
#include "game/designer/designer_view.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/designer/steps/colors_state.h"
#include "game/designer/steps/decals_state.h"
#include "game/designer/steps/patterns_state.h"
#include "game/designer/steps/templates_state.h"
#include "game/telemetry/play/events.h"
#include "game/telemetry/play/first_use.h"
#include "game/telemetry/play/loading_time_service.h"
#include "loop/time.h"
#include "object/type.h"

// Gathers one visit to the clothing designer and reports it in two events. OnWake subscribes to
// the view's steps and to the trays below it, and OpenView logs the start at once. CloseView
// combines the gathered taps, drags, scrolls and steps with what the garment builder holds, and
// logs the end. A successful visit also moves the lasting counters, through CountFirstUses.
class ClothingDesignerTelemetry : public ViewComponent {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OpenView(const FlowParameters& parameters) override;
  void CloseView(const FlowParameters& parameters) override;
  void OnRotationUsed() { _isRotationUsed = true; }
  void OnPatternColorScrolled() { _isPatternColorScrolled = true; }

 protected:
  void OnWake() override;

 private:
  using Builder = ClothingDesignerClothingBuilder;
  // What was done in one tray. The listeners capture a reference to it, so it has to stay a member
  // that lives as long as the subscriptions do.
  struct Tray {
    std::vector<std::string> Tapped;  // with all repeats
    int32_t Dragged = 0;
    bool IsScrolled = false;
  };
  void ListenTo(ClothingDesignerTray& ui, Tray& tray);
  void ListenToCells(ClothingDesignerCustomizationTray& ui, Tray& tray);
  void OnStateEntered(const std::string& step);
  static void CountFirstUses(CustomUserPropertyService& counters, const Builder& builder, const std::string& character);
  void TellChoices(CloseClothingMakerEvent& event, const Builder* made) const;

  float _enterTime = 0;
  std::string _entryPoint, _exitStep;
  bool _isCharacterGiven = false;
  int32_t _backButtonClickedCount = 0;
  std::vector<std::string> _stateHistory;  // in the order of the first visits
  std::string _previousState;
  bool _isRotationUsed = false, _isPatternColorScrolled = false, _isInventoryFull = false;
  Tray _templates, _colors, _patterns, _stickers;
  int32_t _stickersAppliedCount = 0;
};

TYPE(ClothingDesignerTelemetry, "Vantor.VIX.Telemetry.Behaviours.ClothingDesignerTelemetry") {
  type.Base<ViewComponent>();
  type.Method("OnRotationUsed", &ClothingDesignerTelemetry::OnRotationUsed);
  type.Method("OnPatternColorScrolled", &ClothingDesignerTelemetry::OnPatternColorScrolled);
}

namespace {
using Keys = CustomUserPropertyKeys;
// Two kinds of absence: the first says that the visit led to no garment, the second that there is
// one but this choice was left at its default.
constexpr const char *NotReached = "step_not_reached", *NoneApplied = "none_applied";
}  // namespace

// ---- Meanwhile ----

void ClothingDesignerTelemetry::OnWake() {
  const auto view = GetComponent<ClothingDesignerView>();
  // Without the view nothing can be listened to, but OpenView and CloseView still send their
  // events.
  if (!view) return;
  view->StateEntered.Add(this, [this](Ref<ClothingDesignerView>, Ref<IState> step) { OnStateEntered(step->Name()); });
  // OnStateEntered compares with this to recognise a step back, which needs the exit of the old
  // step to be raised before the entry of the new one.
  view->StateExited.Add(this, [this](Ref<ClothingDesignerView>, Ref<IState> step) { _previousState = step->Name(); });
  view->InventoryFull.Add(this, [this] { _isInventoryFull = true; });

  // Fills the reference it is given and tells whether there is such a tray. Inactive ones are
  // included, so that trays not shown yet are found as well.
  const auto find = [&]<class T>(Ref<T>& ui) { return bool(ui = view->GetBelow<T>(Inactive::Include)); };
  Ref<ClothingDesignerTemplatesUI> templates;
  Ref<ClothingDesignerColorsUI> colors;
  Ref<ClothingDesignerPatternsUI> patterns;
  Ref<ClothingDesignerDecalsUI> stickers;
  if (find(templates)) {
    ListenTo(*templates, _templates);
    // Taps on templates come through an event of their own rather than through ListenToCells, so
    // no drags are counted for this tray.
    templates->TemplateSelected.Add(
        this, [this](const Handle<ClothingDesignerTemplate>& cut) { _templates.Tapped.push_back(cut->ID); });
  }
  if (find(colors)) ListenToCells(*colors, _colors);
  if (find(patterns)) ListenToCells(*patterns, _patterns);
  // Stickers come last, so returning here skips nothing but their own listeners.
  if (!find(stickers)) return;
  ListenToCells(*stickers, _stickers);
  // Adding the bool counts 1 for a confirmation that changed something and 0 for one that did not.
  stickers->Confirmed.Add(this, [this](bool wasChanged, bool) { _stickersAppliedCount += wasChanged; });
}

// It also moves while it is filled; only a finger gives it speed.
void ClothingDesignerTelemetry::ListenTo(ClothingDesignerTray& ui, Tray& tray) {
  const auto scroll = ui.GetComponent<ScrollView>();
  // Once set, the flag stays: a later change without speed does not clear it.
  if (scroll) scroll->ValueChanged.Add(this, [&tray, scroll] { tray.IsScrolled |= scroll->Velocity != Vec2(); });
}

// Adds taps and drags to the scrolling that ListenTo follows. A cell tapped twice leaves its ID in
// the list twice.
void ClothingDesignerTelemetry::ListenToCells(ClothingDesignerCustomizationTray& ui, Tray& tray) {
  ListenTo(ui, tray);
  ui.Selected.Add(this, [&tray](const ClothingDesignerCarousel::Cell& cell) { tray.Tapped.push_back(cell->ID()); });
  ui.Dragged.Add(this, [&tray] { ++tray.Dragged; });
}

// With a doll that was brought along, the choice of dolls only passes by.
void ClothingDesignerTelemetry::OnStateEntered(const std::string& step) {
  const bool isCharacters = step == ClothingDesignerSteps::Characters;
  if (isCharacters && _isCharacterGiven) return;
  if (_exitStep.empty() && isCharacters) _exitStep = "character_select";
  if (_exitStep.empty() && step == ClothingDesignerSteps::Templates) _exitStep = "template_select";
  // A step back is recognised from the order of first visits. With A, B and C visited in that
  // order, entering A right after leaving B counts, because B follows A in the history. Entering A
  // after C, or B after A, does not. The last step in the history has no follower, so the end is
  // checked before known[1] is read.
  const auto known = std::ranges::find(_stateHistory, step);
  if (known == _stateHistory.end()) {
    _stateHistory.push_back(step);
  } else if (known + 1 != _stateHistory.end() && known[1] == _previousState) {
    ++_backButtonClickedCount;
  }
}

// ---- In and out ----

void ClothingDesignerTelemetry::OnViewLoaded(const FlowParameters& parameters) {
  // Must be known before the first step is entered, because OnStateEntered uses it to leave out
  // the choice of dolls.
  _isCharacterGiven = !TextParameter(parameters, "CHARACTER_ID").empty();
}

void ClothingDesignerTelemetry::OpenView(const FlowParameters& parameters) {
  _enterTime = Time::Now();
  const std::string from = TextParameter(parameters, "FROM"), room = TextParameter(parameters, "FROM_ROOM_ID");
  // Kept in a field because the closing event repeats it. An origin other than these two becomes
  // "N/A".
  _entryPoint = from == "DRESS_UP" ? "dress_up" : from == "MAIN_MENU" ? "main_menu" : "N/A";
  const auto events = CoreServices::Get<EventService>();
  const auto times = CoreServices::Get<LoadingTimeService>();
  if (!events) return;
  auto& event = events->Get<StartClothingMakerEvent>();
  event.SetEntryPoint(_entryPoint);
  event.SetEntryPointDetails(room.empty() ? "N/A" : TelemetryNames::OfRoom(Tag(room)));
  // Without the service the event is still logged, just with no loading time set here.
  if (times) event.SetLoadingTime(float(times->DisplayedDuration));
  events->LogEvent<StartClothingMakerEvent>();
}

void ClothingDesignerTelemetry::CloseView(const FlowParameters& parameters) {
  const auto editor = CoreServices::Get<IAppearanceEditorService>();
  // The doll and its garment are reached through the editor, so without it neither the counters
  // nor the closing event follow.
  if (!editor) return;
  const Ref<ICharacterInstance> doll = editor->Character();
  const Ref<Builder> builder = doll ? doll->Root()->GetBelow<Builder>() : nullptr;
  const bool* isKept = parameters.Find<bool>("CLOTHING_DESIGNER_SUCCESS");
  // Success needs both a builder and a flag that is present and true; a missing flag counts as
  // quitting. The later uses of the builder for a success rely on this check.
  const bool isSuccess = builder && isKept && *isKept;

  const auto counters = CoreServices::Get<CustomUserPropertyService>();
  // Counted before the events service is looked up, so the counters do not depend on it.
  if (isSuccess && counters) CountFirstUses(*counters, *builder, editor->CharacterID());
  const auto events = CoreServices::Get<EventService>();
  if (!events) return;
  auto& event = events->Get<CloseClothingMakerEvent>();
  event.SetEntryPoint(_entryPoint);
  event.SetDuration(Time::Now() - _enterTime);
  event.SetExitReason(isSuccess ? "success" : "quit");
  if (isSuccess) _exitStep = "confirmation";
  if (!_exitStep.empty()) event.SetExitStep(_exitStep);
  event.SetBackButtonTappedNumber(_backButtonClickedCount);
  event.SetRotationUsed(_isRotationUsed);
  // Filled in for a visit that was quit, too, since it comes from the builder itself and not from
  // a finished garment.
  event.SetTemplateSelected(builder && builder->GetTemplate() ? builder->GetTemplate()->ID : "");
  TellChoices(event, isSuccess ? builder.Get() : nullptr);
  event.SetInventoryFull(_isInventoryFull);
  // A garment that was kept although the inventory had been full counts as a replacement.
  event.SetInventoryFullReplaced(isSuccess && _isInventoryFull);
  events->LogEvent<CloseClothingMakerEvent>();
}

// `made`: null if nothing came of it.
void ClothingDesignerTelemetry::TellChoices(CloseClothingMakerEvent& event, const Builder* made) const {
  const auto count = [](const std::vector<std::string>& list) { return int32_t(list.size()); };
  // Describes the color in one slot of a finished garment. Slot 0 is always looked up, while a
  // higher slot beyond the garment's colors gives "not_applicable". With two colors, slots 0 and 1
  // are looked up, and slots 2 and 3 are not applicable.
  const auto dye = [&](int slot) -> std::string {
    if (!made) return NotReached;
    if (slot > 0 && slot >= int(made->Colors().size())) return "not_applicable";
    return made->IsDefaultColor(slot) ? NoneApplied : ClothingDesignerCarouselCell::IdOf(made->GetColor(slot));
  };
  // Chosen by the outcome and not by the taps: without a garment it is the text for a step not
  // reached, even if trays were used.
  const char* noneTapped = made ? "none_tapped" : NotReached;
  event.SetTemplatesTappedList(_templates.Tapped);
  event.SetTemplatesTappedNumber(count(_templates.Tapped));
  event.SetTemplatesScrolled(_templates.IsScrolled);

  event.SetTemplateColorPrimary(dye(0));
  event.SetTemplateColorSecondary(dye(1));
  event.SetTemplateColorAccent(dye(2));
  event.SetTemplateColorQuad(dye(3));
  event.SetTemplateColorsTappedList(_colors.Tapped, noneTapped);
  event.SetTemplateColorsTappedNumber(count(_colors.Tapped));
  event.SetTemplateColorsDraggedNumber(_colors.Dragged);
  event.SetTemplateColorsScrolled(_colors.IsScrolled);

  const ClothingDesignerPattern* pattern = made ? made->TryGetPattern(0) : nullptr;
  // The null check must come first, as there may be no garment or no pattern at index 0. A pattern
  // whose ID stands for the empty choice counts as none.
  const bool isPrinted = pattern && !IsEmptyChoice(pattern->ID);
  const std::string noPattern = made ? NoneApplied : NotReached;
  event.SetPatternApplied(isPrinted ? pattern->ID : noPattern);
  // Reports just the first color, and a pattern without colors gets the same text as no pattern.
  // The check for an empty list has to precede the access.
  event.SetPatternColorApplied(
      isPrinted && !pattern->Colors.empty() ? ClothingDesignerCarouselCell::IdOf(pattern->Colors[0]) : noPattern);
  event.SetPatternTappedList(_patterns.Tapped, noneTapped);
  event.SetPatternTappedNumber(count(_patterns.Tapped));
  event.SetPatternDraggedNumber(_patterns.Dragged);
  event.SetPatternScrolled(_patterns.IsScrolled);
  event.SetPatternColorScrolled(_isPatternColorScrolled);

  // Stickers still at their default are left out, and without a garment the list stays empty.
  std::vector<std::string> sewn;
  if (made)
    for (const auto& [slot, sticker] : made->DecalsByIndex())
      if (!made->IsDefaultDecal(slot)) sewn.push_back(sticker.ID);
  event.SetStickersAppliedList(sewn, made ? NoneApplied : NotReached);
  // This adds up the confirmed changes of the whole visit, so it can differ from the length of the
  // list above, which shows the garment as it ended.
  event.SetStickersAppliedNumber(_stickersAppliedCount);
  event.SetStickersTappedNumber(count(_stickers.Tapped));
  event.SetStickersDraggedNumber(_stickers.Dragged);
  event.SetStickersScrolled(_stickers.IsScrolled);
}

// Moves the lasting counters for a finished garment: the total goes up each time, the unique ones
// only for choices that FirstUse calls new.
void ClothingDesignerTelemetry::CountFirstUses(CustomUserPropertyService& counters, const Builder& builder,
                                               const std::string& character) {
  const auto count = [&](const std::string& choice, const char* key) {
    if (FirstUse::IsNew("CD_Telemetry_" + choice)) counters.IncrementIntValue(key, 1);
  };
  counters.IncrementIntValue(Keys::TotalClothes, 1);
  if (builder.GetTemplate()) count(builder.GetTemplate()->ID, Keys::UniqueTemplates);
  const ClothingDesignerPattern* pattern = builder.TryGetPattern(0);
  // A pattern needs a texture to be counted here, whereas TellChoices goes by its ID.
  if (pattern && pattern->Texture) count(pattern->ID, Keys::UniquePatterns);
  for (int i = 0; i < int(builder.Colors().size()); ++i) {
    const Color dye = builder.GetColor(i);
    // The color's name is built from its channels with three decimals, so 1, 0, 0, 1 gives
    // "RGBA(1.000, 0.000, 0.000, 1.000)". Another format would turn colors already counted into
    // new names.
    const auto part = [](float value) { return FixedText(value, 3); };
    if (!builder.IsDefaultColor(i))
      count("RGBA(" + part(dye.R) + ", " + part(dye.G) + ", " + part(dye.B) + ", " + part(dye.A) + ")",
            Keys::UniqueColors);
  }
  for (const auto& [slot, sticker] : builder.DecalsByIndex())
    if (!builder.IsDefaultDecal(slot)) count(sticker.ID, Keys::UniqueStickers);

  // It is also one more piece that the doll has worn.
  FirstUse::CountCostume(counters, character);
  // IsNew is not asked, since each finished garment is a new piece. A character without a key is
  // passed over.
  if (const char* key = FirstUse::ClothesKey(character)) counters.IncrementIntValue(key, 1);
}
