#include "game/designer/steps/patterns_state.h"

#include <algorithm>
#include <cmath>

#include "canvas/graphic.h"
#include "game/designer/designer_ui.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/designer/steps/garment_part.h"
#include "game/designer/widgets/color_selector.h"
#include "game/designer/widgets/slider.h"
#include "game/dollhouse/hints/tutorial_hint.h"
#include "object/type.h"

TYPE(ClothingDesignerPatternsUI, "Vantor.VIX.ClothingDesigner.ClothingDesignerPatternsUI") {
  type.Base<ClothingDesignerCustomizationTray>();
  type.Field("ColorSelector", &ClothingDesignerPatternsUI::_colorSelector);
  type.Field("Slider", &ClothingDesignerPatternsUI::_slider);
  type.Field("ColorWheelHintHandle", &ClothingDesignerPatternsUI::_colorWheelHintHandle);
  type.Field("GroundOfLight", &ClothingDesignerPatternsUI::_groundOfLight);
  type.Field("GroundOfDark", &ClothingDesignerPatternsUI::_groundOfDark);
}

// ---- The tray ----

void ClothingDesignerPatternsUI::OnWake() {
  ClothingDesignerCustomizationTray::OnWake();
  if (_colorSelector) _colorSelector->ColorSelected.Add(this, &ClothingDesignerPatternsUI::OnColorSelected);
  if (_slider) _slider->ValueChanged.Add(this, [this](Ref<ClothingDesignerSlider>) { OnScaled(); });
  if (_colorWheelHintHandle) _colorWheelHintHandle->HintCompleted.Add(this, [this] { ColorsHintPlayed(); });
}

void ClothingDesignerPatternsUI::SetColorsHintActive(bool isActive) {
  if (!_colorWheelHintHandle) return;
  isActive ? _colorWheelHintHandle->Activate() : _colorWheelHintHandle->Deactivate(true);
}

void ClothingDesignerPatternsUI::SetPatterns(const std::vector<ClothingDesignerPattern>& patterns) {
  std::vector<ClothingDesignerCarouselCell> cells;
  for (const ClothingDesignerPattern& pattern : patterns)
    cells.push_back({.ID = pattern.ID, .Picture = pattern.Picture});
  Fill(std::move(cells));
  Tint();
}

void ClothingDesignerPatternsUI::SetColors(const ClothingDesignerColorPalette& palette) {
  if (_colorSelector) _colorSelector->SetColors(palette);
}

Color ClothingDesignerPatternsUI::SelectedColor() const {
  return _colorSelector ? _colorSelector->SelectedColor() : Color();
}

void ClothingDesignerPatternsUI::OnColorSelected(Color color) {
  Tint();
  ColorSelected(color);
}

void ClothingDesignerPatternsUI::Tint() {
  const Color ink = SelectedColor();
  const bool isLight = 0.3f * ink.R + 0.59f * ink.G + 0.11f * ink.B > 0.6f;
  for (const ClothingDesignerCarousel::Cell& cell : Carousel().Cells()) {
    if (!cell) continue;
    if (!IsEmptyChoice(cell->ID())) cell->SetDye(ink);
    const Ref<SceneObject> ground = cell->OwnObject().Find("Picture");
    if (ground) ground->GetComponent<Image>()->SetOwnColor(isLight ? _groundOfLight : _groundOfDark);
  }
}

void ClothingDesignerPatternsUI::SetScale(float scale) {
  if (_slider) _slider->SetValue(scale, false);
}

float ClothingDesignerPatternsUI::Scale() const { return _slider ? _slider->Value() : 1; }

// ---- The step ----

namespace {

// What lies on linen in white is hardly seen. So the wheel begins with the first ink that stands out from all these
// cloths, or else from as many as can be, the first ones first.
ClothingDesignerColorPalette InksFor(const std::vector<Color>& cloths, ClothingDesignerColorPalette inks) {
  constexpr float StandsOut = 0.3f;
  const auto partsSeen = [&](Color ink) {
    const auto isLost = [&](Color cloth) {
      return std::hypot(ink.R - cloth.R, ink.G - cloth.G, ink.B - cloth.B) <= StandsOut;
    };
    return std::ranges::find_if(cloths, isLost) - cloths.begin();
  };
  std::rotate(inks.Colors.begin(), std::ranges::max_element(inks.Colors, {}, partsSeen), inks.Colors.end());
  return inks;
}

ClothingDesignerColorPalette StartingWith(Color ink, ClothingDesignerColorPalette inks) {
  const auto found = std::ranges::find(inks.Colors, ink);
  if (found != inks.Colors.end()) std::rotate(inks.Colors.begin(), found, inks.Colors.end());
  return inks;
}

// The largest part, and whatever else has been dyed.
std::vector<Color> SeenCloths(const ClothingDesignerClothingBuilder& garment) {
  std::vector<Color> cloths;
  for (int slot = 0; slot < int(garment.Colors().size()); ++slot)
    if (slot == 0 || !garment.IsDefaultColor(slot)) cloths.push_back(garment.GetColor(slot));
  return cloths;
}

}  // namespace

PatternsState::PatternsState(ClothingDesignerContext& context)
    : CustomizationState(ClothingDesignerSteps::Patterns, context,
                         context.UI->GetBelow<ClothingDesignerPatternsUI>(Inactive::Include)),
      _tray(Tray().As<ClothingDesignerPatternsUI>()) {}

void PatternsState::OnTrayShowing() {
  CustomizationState::OnTrayShowing();
  if (!_tray) return;
  const std::string worn = WornPattern();
  const float scale = worn.empty() ? 1 : Context.ClothingBuilder->TryGetPattern(0)->Scale;
  if (!std::exchange(_isKnown, true) && !worn.empty()) {  // of a visit that an accident has ended
    _tray->SetColors(
        StartingWith(Context.ClothingBuilder->TryGetPattern(0)->Colors[0], Context.Data->PatternColorPalette));
    _hasChosenInk = true;
  }
  if (!_hasChosenInk && Context.ClothingBuilder)
    _tray->SetColors(InksFor(SeenCloths(*Context.ClothingBuilder), Context.Data->PatternColorPalette));
  _tray->SetPatterns(Context.Data->Patterns);
  Lay(worn, scale);  // the cloth may have been dyed since
  _tray->SetScale(scale);
  _tray->ColorSelected.Add(this, &PatternsState::OnColorSelected);
  _tray->SliderValueChanged.Add(this, &PatternsState::OnSliderValueChanged);
  _tray->ColorsHintPlayed.Add(this, &PatternsState::OnWheelKnown);
  _isWheelNext = _tray->HasColorsHint() && !_hasChosenInk && worn.empty();
}

void PatternsState::OnTrayHiding() {
  CustomizationState::OnTrayHiding();
  if (!_tray) return;
  _tray->ColorSelected.Remove(this, &PatternsState::OnColorSelected);
  _tray->SliderValueChanged.Remove(this, &PatternsState::OnSliderValueChanged);
  _tray->ColorsHintPlayed.Remove(this, &PatternsState::OnWheelKnown);
  _tray->SetColorsHintActive(false);
}

void PatternsState::OnColorSelected(Color) {
  _hasChosenInk = true;
  Lay(WornPattern(), _tray->Scale());
  if (_isWheelNext) OnWheelKnown();
}

// One glove at a time.
void PatternsState::ShowWayOn() { _isWheelNext ? _tray->SetColorsHintActive(true) : CustomizationState::ShowWayOn(); }

void PatternsState::OnWheelKnown() {
  _isWheelNext = false;
  _tray->SetColorsHintActive(false);
  if (HasChosen()) CustomizationState::ShowWayOn();
}

std::string PatternsState::WornPattern() const {
  const auto* worn = Context.ClothingBuilder ? Context.ClothingBuilder->TryGetPattern(0) : nullptr;
  return worn && !IsEmptyChoice(worn->ID) ? worn->ID : "";
}

void PatternsState::Lay(const std::string& id, float scale) {
  if (!Context.ClothingBuilder) return;
  std::optional<ClothingDesignerPattern> chosen;
  for (const ClothingDesignerPattern& pattern : Context.Data->Patterns)
    if (pattern.ID == id && !IsEmptyChoice(id)) chosen = pattern;
  if (chosen) {
    chosen->Colors.assign(4, _tray->SelectedColor());
    chosen->Scale = scale;
  }
  const std::string before = WornPattern();
  if (chosen || !before.empty()) Context.ClothingBuilder->SetPattern(0, chosen);
  if (chosen && id != before) Context.Sparkles->Play(AllOver());
  _tray->SetSelectedCarouselItem(chosen ? id : "");
}

void PatternsState::OnSelected(Cell cell) { Lay(cell->ID() == WornPattern() ? "" : cell->ID(), 1); }

void PatternsState::OnConfirmed(bool isErased) {
  using Clip = ClothingDesignerAudioManager::ClipId;
  const bool isOff = isErased || _tray->SelectedCarouselItem().empty();
  Context.AudioManager->PlayClip(isOff ? Clip::CustomizationRemoved : Clip::PatternApplied);
  _tray->SetScale(1);
}

CustomizationState::Places PatternsState::AllOver() const {
  Places places;
  const ClothingDesignerClothingBuilder& builder = *Context.ClothingBuilder;
  for (int slot = 0; slot < int(builder.Colors().size()); ++slot) places.push_back(builder.WhereIsColor(slot));
  return places;
}

CustomizationState::Places PatternsState::FreePlaces() const { return !WornPattern().empty() ? Places() : AllOver(); }

// A print takes all of it. Where wheel and slider stand counts for the former one too, when it comes back.
CustomizationState::Receiver PatternsState::FindReceiver(const ClothingDesignerCarouselCellBehaviour& cell,
                                                         const RayHit&) {
  const std::string before = WornPattern();
  return std::make_shared<GarmentPart>(
      0,
      [=, this, id = cell.ID()] {
        Lay(id, 1);
        return WornPattern() != before;
      },
      [=, this] { Lay(before, _tray->Scale()); });
}
