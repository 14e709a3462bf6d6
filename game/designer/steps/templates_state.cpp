#include "game/designer/steps/templates_state.h"

#include "animation/animator.h"
#include "game/characters/character_instance.h"
#include "game/characters/customization_set.h"
#include "game/characters/designs/clothing_designer_clothing.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/core/services/core_services.h"
#include "game/designer/begun_design.h"
#include "game/designer/designer_ui.h"
#include "game/designer/records.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/designer/stage.h"
#include "object/type.h"
#include "render/renderer.h"

TYPE(ClothingDesignerTemplatesUI, "Vantor.VIX.ClothingDesigner.ClothingDesignerTemplatesUI") {
  type.Base<ClothingDesignerTray>();
}

// ---- The cuts to choose from ----

void ClothingDesignerTemplatesUI::SetTemplates(std::vector<Handle<ClothingDesignerTemplate>> templates) {
  _templates = std::move(templates);
  std::vector<ClothingDesignerCarouselCell> cells;
  for (const Handle<ClothingDesignerTemplate>& cut : _templates)
    cells.push_back({.ID = cut->ID, .Picture = cut->Picture});
  Fill(std::move(cells));
}

void ClothingDesignerTemplatesUI::OnCellClicked(ClothingDesignerCarousel::Cell cell) {
  for (const Handle<ClothingDesignerTemplate>& cut : _templates)
    if (cell->Is(cut->ID)) return TemplateSelected(cut);
}

// ---- The step ----

TemplatesState::TemplatesState(ClothingDesignerContext& context)
    : ClothingDesignerTrayState(ClothingDesignerSteps::Templates, context),
      _tray(context.UI->GetBelow<ClothingDesignerTemplatesUI>(Inactive::Include)) {}

TemplatesState::~TemplatesState() { DropIconCharacter(); }

void TemplatesState::OnTrayShowing() {
  Context.UI->SetRotationSliderActive(true);
  const auto editor = CoreServices::Get<IAppearanceEditorService>();
  const Ref<CustomizationSet> outfit = editor ? editor->GetCustomizationSet() : nullptr;
  if (outfit && !Context.Template) _before = outfit->Customizations();
  if (Context.CharacterModel) Context.CameraHandler->SetCameraZoomPosition(Context.CharacterModel->Renderers());
  Context.CameraHandler->ZoomIn();
  if (!_tray) return;
  std::vector<Handle<ClothingDesignerTemplate>> fitting;
  for (const Handle<ClothingDesignerTemplate>& cut : Context.Data->Templates)
    if (cut && !cut->PiecesFor(Context.Character).empty()) fitting.push_back(cut);
  _tray->SetTemplates(std::move(fitting));
  _tray->SetSelectedCarouselItem(Context.Template ? Context.Template->ID : "");
  _tray->TemplateSelected.Add(this, &TemplatesState::OnTemplateSelected);
}

void TemplatesState::OnTrayShown() {
  Context.UI->SetCancelButtonActive(true);
  Context.UI->SetConfirmButtonActive(bool(Context.Template));
  if (!Context.Begun || Context.Template || Context.Begun->Character() != Context.Character) return;
  for (const Handle<ClothingDesignerTemplate>& cut : Context.Data->Templates)
    if (cut && cut->ID == Context.Begun->Cut()) return OnTemplateSelected(cut);
}

// The piece itself may be worn already, as a finished design: then only its id is another one.
void TemplatesState::OnTemplateSelected(Handle<ClothingDesignerTemplate> cut) {
  const auto editor = CoreServices::Get<IAppearanceEditorService>();
  if (_isApplying || !editor || cut == Context.Template) return;
  Context.Template = cut;
  const Outfit pieces = cut->PiecesFor(Context.Character);
  _tray->SetSelectedCarouselItem(cut->ID);
  Outfit outfit = _before;
  outfit.insert(outfit.end(), pieces.begin(), pieces.end());
  PutOn(*editor, outfit);
  DressIconCharacter(pieces);
}

void TemplatesState::PutOn(IAppearanceEditorService& editor, const Outfit& outfit) {
  _isApplying = true;
  editor.CharacterLoaded.Add(this, &TemplatesState::OnCharacterLoaded);
  editor.TransitionCompleted.Add(this, &TemplatesState::ShowWayOn);
  editor.Apply(outfit);
}

// Not before the doll has put on what was chosen last.
void TemplatesState::ShowWayOn() {
  if (!_isApplying) ClothingDesignerTrayState::ShowWayOn();
}

// If the garment has not come, the doll gets back what it had on, and another cut can be chosen. Whoever has gone back
// meanwhile wants none.
void TemplatesState::OnCharacterLoaded(Ref<ICharacterInstance> character) {
  const auto editor = CoreServices::Get<IAppearanceEditorService>();
  if (editor) editor->CharacterLoaded.Remove(this, &TemplatesState::OnCharacterLoaded);
  _isApplying = false;
  Context.CharacterModel = character;
  Context.Clothing = nullptr;
  if (character) {
    Context.CameraHandler->SetCameraZoomPosition(character->Renderers());  // for a window that is turned
    for (const auto& garment : character->Root()->GetAllBelow<ClothingDesignerClothing>(Inactive::Include))
      if (!garment->IsFinished()) Context.Clothing = garment;
  }
  if (Context.Clothing && Context.Template) {
    StartBuilder();
  } else if (std::exchange(Context.Template, nullptr)) {
    _tray->SetSelectedCarouselItem("");
    if (editor) PutOn(*editor, _before);
  }
  Context.UI->SetConfirmButtonActive(Context.Template && _tray->IsShownOrShowing());
  TryLeave();
}

void TemplatesState::StartBuilder() {
  const Ref<ICharacterInstance> doll = Context.CharacterModel;
  HoldArmsAway(*doll);
  SceneObject& place = SceneObject::Create("Builder");
  place.SetParent(doll->Root(), Keep::Local);
  auto& builder = place.AddComponent<ClothingDesignerClothingBuilder>();
  builder.SetTemplate(Context.Template);
  for (const Ref<Renderer>& renderer : Context.Clothing->Renderers())
    if (const auto cloth = renderer.As<SkinnedMeshRenderer>()) builder.Follow(cloth);
  Context.Clothing->SetDiffuseMap(builder.GetRenderTexture());
  Context.ClothingBuilder = builder;
  Context.HasBegun = true;
  const std::shared_ptr<const BegunDesign> begun = std::exchange(Context.Begun, nullptr);
  if (begun && begun->Character() == Context.Character && begun->Cut() == Context.Template->ID) begun->PutOnto(builder);
  for (const Ref<Renderer>& renderer : doll->Renderers())
    if (const auto tail = renderer.As<SkinnedMeshRenderer>(); tail && tail->OwnObject().Name() == "Tail")
      builder.LeaveOutBelow(*tail->GetMesh());
  for (auto* changed : {&builder.ColorChanged, &builder.PatternChanged, &builder.DecalChanged})
    changed->Add(this, [this](Ref<ClothingDesignerClothingBuilder>, int) { Context.GarmentChanged(); });
  Context.GarmentChanged();
}

// ---- The doll for pictures ----

void TemplatesState::DressIconCharacter(const Outfit& pieces) {
  DropIconCharacter();
  _iconOutfit = std::make_unique<CustomizationSet>();
  for (const Handle<CharacterCustomizationAsset>& piece : pieces) _iconOutfit->Add(piece);
  Context.IconCharacterModel = std::make_shared<AppearanceEditorService>(Context.Character, *Context.CharacterParent,
                                                                         AssetRef<AppearanceEditorData>(), _iconOutfit);
  Context.IconCharacterModel->CharacterLoaded.Add(this, &TemplatesState::OnIconCharacterLoaded);
}

void TemplatesState::OnIconCharacterLoaded(Ref<ICharacterInstance> character) {
  if (!character) return;
  Context.IconClothing = character->Root()->GetBelow<ClothingDesignerClothing>(Inactive::Include);
  character->Root()->SetActive(false);
}

void TemplatesState::DropIconCharacter() {
  Context.IconCharacterModel = nullptr;
  Context.IconClothing = nullptr;
  _iconOutfit = nullptr;
}

// ---- The way out ----

void TemplatesState::OnTrayHiding() {
  if (_tray) _tray->TemplateSelected.Remove(this, &TemplatesState::OnTemplateSelected);
  if (const auto editor = CoreServices::Get<IAppearanceEditorService>())
    editor->TransitionCompleted.Remove(this, &TemplatesState::ShowWayOn);
  if (!IsRevertRequested) return;
  Context.UI->SetRotationSliderActive(false);
  Context.CameraHandler->ZoomOut();
}

// The old clothes come back with a new doll: the step before makes one.
void TemplatesState::OnTrayHidden() {
  if (!IsRevertRequested) return;
  Context.Template = nullptr;
  _before.clear();
  DropIconCharacter();
}

void TemplatesState::OnLeft() {
  if (IsRevertRequested || !Context.Clothing) return;
  Context.CameraHandler->SetCameraZoomPosition(Context.Clothing->Renderers());
  Context.CameraHandler->ZoomIn();
}
