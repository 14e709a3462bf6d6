#include "game/designer/steps/inventory_state.h"

#include <algorithm>

#include "game/characters/character_customization_service.h"
#include "game/characters/character_instance.h"
#include "game/characters/characters_service.h"
#include "game/characters/customization_set.h"
#include "game/characters/designs/clothing_designer_clothing.h"
#include "game/characters/designs/clothing_designer_item.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/characters/icons/designer_icon_renderer.h"
#include "game/core/services/core_services.h"
#include "game/designer/designer_ui.h"
#include "game/designer/records.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/designer/stage.h"
#include "game/designer/steps/garment_picture.h"
#include "game/designer/steps/payoff_state.h"
#include "game/designer/widgets/dialog.h"
#include "game/designer/widgets/inventory_tray.h"
#include "object/guard.h"

InventoryState::InventoryState(ClothingDesignerContext& context, int maxItemCount, float exitDelay)
    : ClothingDesignerState(ClothingDesignerSteps::Inventory, context),
      _tray(context.UI->GetBelow<ClothingDesignerInventoryUI>(Inactive::Include)),
      _maxItemCount(maxItemCount),
      _chewing(this, exitDelay) {
  _chewing.Completed.Add(this, &InventoryState::Keep);
}

InventoryState::~InventoryState() = default;

void InventoryState::Enter() {
  ClothingDesignerState::Enter();
  Context.UI->SetRotationSliderActive(false);
  if (_tray && _tray->Dialog() && std::ssize(SavedDesigns::All()) >= _maxItemCount) return AskForRoom();
  Keep();
}

void InventoryState::Exit() {
  if (_tray) {
    _tray->ItemSelected.Remove(this, &InventoryState::OnItemSelected);
    _tray->Shown.Remove(this, &InventoryState::OnTrayShown);
    if (_tray->IsShownOrShowing()) _tray->Hide();
    if (_tray->Dialog() && Context.CloseDialog) ForgetDialog();
  }
  Context.UI->SetCancelButtonActive(false);
  Context.UI->SetConfirmButtonActive(false);
  Context.UI->SetConfirmButtonClickedOverride(nullptr);
  ClothingDesignerState::Exit();
}

// ---- A full wardrobe ----

void InventoryState::AskForRoom() {
  Context.InventoryFull();
  if (const auto reward = Context.Screen->GetBelow<ClothingDesignerPayoff>(Inactive::Include))
    reward->OwnObject().SetActive(false);  // the tray needs its place
  Context.UI->ResizeForVerticalTray(*_tray);
  if (Context.CharacterModel) Context.CameraHandler->SetCameraZoomPosition(Context.CharacterModel->Renderers());
  Context.CameraHandler->ZoomIn();  // on upright screens the tray would hide half of the doll
  Context.UI->SetCancelButtonActive(true);
  Context.UI->SetConfirmButtonActive(false);
  Context.UI->SetConfirmButtonClickedOverride([this] { ProposeFirst(); });
  _tray->SetItems(SavedDesigns::All());
  _tray->ItemSelected.Add(this, &InventoryState::OnItemSelected);
  _tray->Shown.Add(this, &InventoryState::OnTrayShown);
  _tray->Show();
}

void InventoryState::OnTrayShown() {
  _tray->Shown.Remove(this, &InventoryState::OnTrayShown);
  Context.UI->SetConfirmButtonActive(true);
  Context.UI->SetConfirmHintActive(true);
}

// The one that was made first.
void InventoryState::ProposeFirst() {
  const auto designs = SavedDesigns::All();
  const auto first = std::ranges::min_element(
      designs, {}, [](const SavedDesigns::Design& design) { return design->Data().CreatedTimestamp; });
  if (first != designs.end()) OnItemSelected(*first);
}

void InventoryState::OnItemSelected(const SavedDesigns::Design& design) {
  if (_leaving) return;
  _selected = design;
  Context.UI->SetConfirmHintActive(false);
  ClothingDesignerDialog& dialog = *_tray->Dialog();
  dialog.Cancelled.Add(this, &InventoryState::OnCancelled);
  dialog.Confirmed.Add(this, &InventoryState::OnConfirmed);
  dialog.Closed.Add(this, &InventoryState::OnDialogClosed);
  dialog.SetImage(nullptr);
  design->LoadThumbnail().Completed().Add(
      &dialog, [&dialog](const Request<>& loaded) { dialog.SetImage(loaded.As<Handle<Texture>>().Result()); });
  dialog.Open();
  Context.CloseDialog = [this] { CloseDialog(); };
}

void InventoryState::OnCancelled() { CloseDialog(); }
void InventoryState::CloseDialog() { _tray->Dialog()->Close(); }

// The design itself goes only with the commit that brings the new one.
void InventoryState::OnConfirmed() {
  if (std::exchange(_leaving, _selected)) return;
  Context.UI->SetCancelButtonActive(false);
  Context.UI->SetConfirmButtonActive(false);
  CloseDialog();
}

// Also one that is still open: a second finger may have been on "back" when it came.
void InventoryState::ForgetDialog() {
  ClothingDesignerDialog& dialog = *_tray->Dialog();
  dialog.Cancelled.RemoveAll(this);
  dialog.Confirmed.RemoveAll(this);
  dialog.Closed.RemoveAll(this);
  dialog.Close(true);
  Context.CloseDialog = nullptr;
}

void InventoryState::OnDialogClosed() {
  ForgetDialog();
  if (!_leaving) return Context.UI->SetConfirmHintActive(true);
  _tray->Carousel().Remove(_tray->Carousel().Find(_leaving->ID()));
  _tray->FeedBin();
  _chewing.Start();
}

// ---- The new design ----

void InventoryState::Keep() {
  if (std::exchange(_isKeeping, true)) return;
  if (Context.Finished) {
    _design = *Context.Finished;
    _design.Instead = _leaving;
    Context.Kept = _kept.Get();
    PictureUndressed();
    if (_undressedToCome == 0) Save();
  }
  Context.StepForward();
}

// Who wears the one that leaves is in pyjamas afterwards, and so it is in its tray. Over them the doll on the stage has
// the new design, unless that takes the other one's place: then nothing else changes.
void InventoryState::PictureUndressed() {
  const auto characters = CoreServices::Get<ICharactersService>();
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  const auto editor = CoreServices::Get<IAppearanceEditorService>();
  if (!_leaving || !characters || !outfits || !editor) return;
  const auto picture = [&](const std::string& doll, const OutfitSource& outfit) {
    Guarded(this, [&] {  // a saved outfit may be of a doll that has left the game
      characters->BuildCharacter(doll, outfit)->CharacterReady.Add(this, &InventoryState::OnUndressedReady);
      ++_undressedToCome;
    });
  };
  for (const std::string& doll : SavedDesigns::WhoWears(*_leaving))
    if (doll != Context.Character)
      picture(doll, {.Address = outfits->GetFallbackCustomizationSetGuid(doll).value_or("")});

  const Ref<CustomizationSet> worn = editor->GetCustomizationSet();
  if (!worn || !SavedDesigns::IsWorn(*worn, *_leaving)) return;
  _overPyjamas = std::make_unique<CustomizationSet>();
  for (const Outfit& pieces : {editor->FallbackSet(), Context.Template->PiecesFor(Context.Character)})
    for (const Handle<CharacterCustomizationAsset>& piece : pieces) _overPyjamas->Add(piece);
  picture(Context.Character, {.Set = _overPyjamas});
}

void InventoryState::OnUndressedReady(Ref<ICharacterHandle> doll) {
  if (const Ref<ICharacterInstance> built = doll->CharacterInstance()) {
    built->Root()->SetActive(true);
    for (const auto& garment : built->Root()->GetAllBelow<ClothingDesignerClothing>(Inactive::Include))
      if (!garment->IsFinished()) garment->SetDiffuseMap(Context.ClothingBuilder->GetRenderTexture());
    const CapturedIcon picture = Context.TrayIconRenderer->CaptureDoll(*built);
    built->ID() == Context.Character ? void(_design.Doll = picture) : void(_design.Undressed.Set(built->ID(), picture));
  }
  CoreServices::Get<ICharactersService>()->DisposeCharacter(doll);
  if (--_undressedToCome == 0) Save();
}

void InventoryState::Save() {
  SavedDesigns::Keep(std::move(_design)).Completed().Add(this, [this](const Request<>& kept) {
    kept.Error() ? _kept.Fail(kept.Error()) : _kept.Succeed();
  });
}
