#include "game/designer/steps/patterns_state.h"

#include "game/designer/designer_ui.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/designer/stage.h"
#include "game/designer/steps/garment_part.h"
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
  _tray->FindReceiver = [this](const auto& cell, Vec2 finger) { return FindCloth(cell.ID(), finger); };
}

void PatternsState::OnTrayHiding() {
  if (!_tray) return;
  _tray->Selected.Remove(this, &PatternsState::OnPatternSelected);
  _tray->Confirmed.Remove(this, &PatternsState::OnPatternConfirmed);
  _tray->FindReceiver = nullptr;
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

// A print takes all of it.
ClothingDesignerCustomizationTray::Receiver PatternsState::FindCloth(const std::string& id, Vec2 finger) {
  const Ref<ClothingDesignerClothingBuilder> builder = Context.ClothingBuilder;
  if (!builder || !builder->Touch(Context.CameraHandler->FingerRay(finger))) return nullptr;
  const ClothingDesignerPattern* worn = builder->TryGetPattern(0);
  const auto before = worn ? std::optional(*worn) : std::nullopt;
  const auto lay = [=, this](const std::optional<ClothingDesignerPattern>& pattern) {
    if (builder) builder->SetPattern(0, pattern);
    MarkPattern();
  };
  return std::make_shared<GarmentPart>(
      0,
      [=, this] {
        std::optional<ClothingDesignerPattern> chosen;
        for (const ClothingDesignerPattern& pattern : Context.Data->Patterns)
          if (pattern.ID == id && !IsEmptyChoice(id)) chosen = pattern;
        lay(chosen);
        return (chosen ? chosen->ID : "") != (before && !IsEmptyChoice(before->ID) ? before->ID : "");
      },
      [=] { lay(before); });
}
