#include "game/designer/steps/characters_state.h"

#include <algorithm>

#include "animation/animator.h"
#include "animation/clip.h"
#include "assets/assets.h"
#include "assets/template.h"
#include "canvas/layout.h"
#include "data/text.h"
#include "game/characters/character_instance.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/characters/editor/preview_rotator.h"
#include "game/characters/icons/character_icon_utilities.h"
#include "game/core/services/core_services.h"
#include "game/designer/designer_ui.h"
#include "game/designer/records.h"
#include "game/items/inventory/inventory_service.h"
#include "game/serialization/records/vix_inventory.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/particles/passing_effect.h"
#include "object/log.h"
#include "object/type.h"

TYPE(ClothingDesignerCharactersUI, "Vantor.VIX.ClothingDesigner.ClothingDesignerCharactersUI") {
  type.Base<ClothingDesignerTray>();
  type.Field("CelSizeMultiplier", &ClothingDesignerCharactersUI::_celSizeMultiplier).NonNegative();
  type.Field("LayoutGroup", &ClothingDesignerCharactersUI::_layoutGroup);
  type.Field("ViewportRect", &ClothingDesignerCharactersUI::_viewportRect);
}

// ---- The dolls to choose from ----

static const CharacterItemData* RecordOf(const std::string& doll) {
  const auto inventory = CoreServices::Get<IInventoryService>();
  const Ref<ItemDefinition> definition = inventory ? inventory->GetDefinition(doll) : nullptr;
  return definition ? definition->GetCustomData<CharacterItemData>() : nullptr;
}

void ClothingDesignerCharactersUI::SetCharacters(const std::vector<std::string>& ids) {
  std::vector<ClothingDesignerCarouselCell> cells;
  for (const std::string& id : ids) {
    ClothingDesignerCarouselCell& cell = cells.emplace_back(ClothingDesignerCarouselCell{.ID = id});
    if (const auto* record = RecordOf(id)) {
      cell.Width = record->Width * _celSizeMultiplier;
      cell.Offset = Vec2(record->XOffset, record->YOffset) * _celSizeMultiplier;
    }
  }
  Fill(std::move(cells));
  AdjustSpacing();
}

// Half a doll at the edge shows that there are more.
void ClothingDesignerCharactersUI::AdjustSpacing() {
  const auto& cells = Carousel().Cells();
  if (!_layoutGroup || !_viewportRect || cells.empty() || _hasAdjustedSpacing) return;
  CanvasRect& row = CanvasRect::Of(_layoutGroup->OwnObject());
  Layout::Rebuild(row);
  if (row.Size().x <= _viewportRect->Size().x) return;
  _hasAdjustedSpacing = true;
  const float edge = _viewportRect->Corners()[2].x;
  const auto middle = [&](size_t index) {
    const auto corners = CanvasRect::Of(cells[index]->OwnObject()).Corners();
    return (corners[0].x + corners[2].x) * 0.5f;
  };
  size_t half = cells.size() - 1;
  if (half > 0 && edge < middle(half)) --half;
  const float scale = (row.Corners()[2].x - row.Corners()[0].x) / row.Size().x;
  _layoutGroup->SetSpacing(_layoutGroup->Spacing() + (edge - middle(half)) / scale / float(std::max<size_t>(half, 1)));
}

// In what it wears today; one that was never dressed as it came into the house.
void ClothingDesignerCharactersUI::OnCellAdded(ClothingDesignerCarousel::Cell cell) {
  ShowOutline(cell);
  if (CharacterIconUtilities::IconExists(cell->ID())) {
    CharacterIconUtilities::GetIconTexture(cell->ID()).Completed().Add(cell.Get(), [cell](const Request<>& loaded) {
      if (const Handle<Texture>& icon = loaded.As<Handle<Texture>>().Result()) cell->SetPicture(Sprite::Make(icon));
    });
    return;
  }
  const auto* record = RecordOf(cell->ID());
  if (!record || !record->IconGuid) return;
  const Request<Handle<Sprite>> icon = Assets::Load<Sprite>(*record->IconGuid);
  if (!icon.IsValid()) return;
  icon.Completed().Add(cell.Get(), [cell](const Request<>& loaded) {
    if (const Handle<Sprite>& picture = loaded.As<Handle<Sprite>>().Result()) cell->SetPicture(picture);
  });
}

void ClothingDesignerCharactersUI::ShowOutline(ClothingDesignerCarousel::Cell cell) {
  CharacterIconUtilities::GetIconOutlineTexture(cell->ID())
      .Completed()
      .Add(cell.Get(), [cell](const Request<>& loaded) {
        if (const Handle<Texture>& own = loaded.As<Handle<Texture>>().Result())
          return cell->SetOutline(Sprite::Make(own));
        const auto* record = RecordOf(cell->ID());
        const auto first =
            record && record->OutlineGuid ? Assets::Load<Texture>(*record->OutlineGuid) : Request<Handle<Texture>>();
        if (!first.IsValid()) return;
        first.Completed().Add(cell.Get(), [cell](const Request<>& made) {
          if (const Handle<Texture>& outline = made.As<Handle<Texture>>().Result())
            cell->SetOutline(Sprite::Make(outline));
        });
      });
}

void ClothingDesignerCharactersUI::OnCellClicked(ClothingDesignerCarousel::Cell cell) {
  SetSelectedCarouselItem(cell->ID());
  CharacterSelected(cell->ID());
}

// ---- The step ----

CharactersState::CharactersState(ClothingDesignerContext& context, Ref<SceneObject> spotlight, Handle<Template> puff)
    : ClothingDesignerState(ClothingDesignerSteps::Characters, context),
      _spotlight(spotlight),
      _puff(std::move(puff)),
      _tray(context.UI->GetBelow<ClothingDesignerCharactersUI>(Inactive::Include)) {
  _idleBreakTimer.Completed.Add(this, &CharactersState::OnIdleBreak);
}

CharactersState::~CharactersState() { DropCharacter(); }

void CharactersState::Enter() {
  ClothingDesignerState::Enter();
  if (SkipBackward && PreviousState && PreviousState->Name() == ClothingDesignerSteps::Templates) return SkipBackward();
  Context.UI->SetCancelButtonActive(false);
  Context.UI->SetConfirmButtonActive(false);
  Context.UI->SetHomeButtonActive(true);  // also for a doll that is brought along, until it stands: it may never come
  if (!SkipForward) {
    Context.UI->ResizeToFill();
    Context.UI->Rotator()->ToggleStatus(true);  // by a finger beside the doll: there is no room for the slider
    if (_tray) {
      std::vector<std::string> names;
      for (const auto& character : Context.Data->CharacterData) names.push_back(character.Name);
      _tray->SetCharacters(names);
      _tray->SetSelectedCarouselItem(Context.Character);
      _tray->CharacterSelected.Add(this, &CharactersState::SelectCharacter);
      _tray->Show();
    }
  }
  if (!Context.Character.empty()) SelectCharacter(Context.Character);
}

void CharactersState::DropCharacter() {
  if (!_editor) return;
  _editor->CharacterLoaded.Remove(this, &CharactersState::OnCharacterLoaded);
  CoreServices::Remove<IAppearanceEditorService>(*_editor, false);
  _editor = nullptr;
  Context.CharacterModel = nullptr;
  Context.Clothing = nullptr;
  Context.ClothingBuilder = nullptr;
}

// Its current clothes go with its editor: nothing is saved on the way.
void CharactersState::SelectCharacter(const std::string& id) {
  const std::string chosen = id;
  Context.UI->SetConfirmButtonActive(false);
  _idleBreakTimer.Stop();
  DropCharacter();
  Context.Character = chosen;
  _editor = std::make_shared<AppearanceEditorService>(
      chosen, *Context.CharacterParent, AssetRef<AppearanceEditorData>(std::string(AppearanceEditorDataGuid)));
  _editor->CharacterLoaded.Add(this, &CharactersState::OnCharacterLoaded);
  CoreServices::Set<IAppearanceEditorService>(*_editor);
}

void CharactersState::OnCharacterLoaded(Ref<ICharacterInstance> character) {
  _editor->CharacterLoaded.Remove(this, &CharactersState::OnCharacterLoaded);
  if (!character) return;  // the log knows why; another one can be chosen
  Context.CharacterModel = character;
  HoldArmsAway(*character);
  if (_spotlight) _spotlight->SetActive(true);
  ShowPassingEffect(_puff, Context.CharacterParent->Position());
  if (SkipForward) return SkipForward();

  Context.UI->SetConfirmButtonActive(true);
  Context.UI->SetConfirmHintActive(true);
  Context.UI->ResetModelRotation();
  if (const auto animators = character->Root()->GetComponent<AnimatorHandler>()) {
    animators->SetBool("InCompany", true);  // it greets the child
    animators->SetTrigger("Greet");
  }
  _idleBreakTimer.SetDuration(InitialIdleBreakTime);
  _idleBreakTimer.Start();
}

void CharactersState::OnIdleBreak() {
  if (const auto doll = Context.CharacterModel)
    if (const auto animators = doll->Root()->GetComponent<AnimatorHandler>()) animators->SetTrigger("SoloIdleBreak");
  float length = 2;
  for (const auto& character : Context.Data->CharacterData)
    if (character.Name == Context.Character) length = character.IdleBreak ? character.IdleBreak->Length() : 0;
  _idleBreakTimer.SetDuration(length + IdleBreakRepeatTime);
  _idleBreakTimer.Start();
}

void CharactersState::Exit() {
  _idleBreakTimer.Stop();
  Context.UI->SetConfirmButtonActive(false);
  Context.UI->SetHomeButtonActive(false);
  if (SkipForward || !_tray) return ClothingDesignerState::Exit();
  _tray->CharacterSelected.Remove(this, &CharactersState::SelectCharacter);
  _tray->Hidden.Add(this, &CharactersState::OnTrayHidden);
  _tray->Hide();
  Log::Message("Hide character UI");
}

void CharactersState::OnTrayHidden() {
  _tray->Hidden.Remove(this, &CharactersState::OnTrayHidden);
  ClothingDesignerState::Exit();
}
