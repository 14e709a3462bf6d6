#include "game/designer/steps/patterns_state.h"

#include "game/designer/designer_ui.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/designer/stage.h"
#include "object/type.h"

TYPE(ClothingDesignerPatternsUI, "Vantor.VIX.ClothingDesigner.ClothingDesignerPatternsUI") {
  type.Base<ClothingDesignerCustomizationTray>();
}

void ClothingDesignerPatternsUI::SetPatterns(const std::vector<ClothingDesignerPattern>& patterns) {
  std::vector<ClothingDesignerCarouselCell> cells;
  for (const ClothingDesignerPattern& pattern : patterns)
    cells.push_back({.ID = pattern.ID, .Picture = pattern.Picture});
  Fill(std::move(cells));
}

PatternsState::PatternsState(ClothingDesignerContext& context)
    : ClothingDesignerTrayState(ClothingDesignerSteps::Patterns, context),
      _tray(context.UI->GetBelow<ClothingDesignerPatternsUI>(Inactive::Include)) {}

void PatternsState::OnTrayShowing() {
  if (!_tray) return;
  _tray->SetPatterns(Context.Data->Patterns);
  MarkPattern();
  _tray->Selected.Add(this, &PatternsState::OnPatternSelected);
  _tray->Confirmed.Add(this, &PatternsState::OnPatternConfirmed);
}

void PatternsState::OnTrayHiding() {
  if (!_tray) return;
  _tray->Selected.Remove(this, &PatternsState::OnPatternSelected);
  _tray->Confirmed.Remove(this, &PatternsState::OnPatternConfirmed);
}

void PatternsState::OnPatternSelected(ClothingDesignerCarousel::Cell cell) {
  if (!Context.ClothingBuilder) return;
  ClothingDesignerClothingBuilder& builder = *Context.ClothingBuilder;
  const ClothingDesignerPattern* worn = builder.TryGetPattern(0);
  if (IsEmptyChoice(cell->ID()) || (worn && cell->Is(worn->ID))) {
    builder.SetPattern(0, {});
  } else {
    for (const ClothingDesignerPattern& pattern : Context.Data->Patterns)
      if (cell->Is(pattern.ID)) builder.SetPattern(0, pattern);
  }
  MarkPattern();
}

void PatternsState::MarkPattern() {
  const auto* worn = Context.ClothingBuilder ? Context.ClothingBuilder->TryGetPattern(0) : nullptr;
  _tray->SetSelectedCarouselItem(worn && !IsEmptyChoice(worn->ID) ? worn->ID : "");
}

void PatternsState::OnPatternConfirmed(bool, bool isErased) {
  using Clip = ClothingDesignerAudioManager::ClipId;
  const bool isOff = isErased || _tray->SelectedCarouselItem().empty();
  Context.AudioManager->PlayClip(isOff ? Clip::CustomizationRemoved : Clip::PatternApplied);
}
