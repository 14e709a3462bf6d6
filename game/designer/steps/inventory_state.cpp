#include "game/designer/steps/inventory_state.h"

#include "game/characters/designs/saved_designs.h"
#include "game/designer/designer_ui.h"
#include "game/designer/records.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/designer/steps/garment_picture.h"
#include "object/log.h"

void InventoryState::Enter() {
  ClothingDesignerState::Enter();
  Context.UI->SetRotationSliderActive(false);
  Keep();
}

void InventoryState::Keep() {
  if (!Context.Template || !Context.ClothingBuilder) return Context.StepForward();
  SavedDesigns::New design{.CharacterID = Context.Character,
                           .Garment = Context.ClothingBuilder->ExportDiffuseMap(),
                           .Thumbnail = PictureOfGarment(Context),
                           .Doll = PictureOfDoll(Context)};
  for (const auto& character : Context.Data->CharacterData)
    design.Pieces.Set(character.Name, Context.Template->PiecesFor(character.Name));
  const Request<> kept = SavedDesigns::Keep(std::move(design));
  kept.Completed().Add(this, [this, kept] {
    Context.IsKept = !kept.Error();
    if (kept.Error()) Log::Error("A design could not be kept: " + ErrorText(kept.Error()));
    Context.StepForward();
  });
}
