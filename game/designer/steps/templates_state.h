#pragma once
// TemplatesState: which garment shall it be? The doll puts on the cut that was tapped, in undyed cloth, and from then
// on the garment can be designed. A second doll that nobody sees wears nothing else: for pictures.
#include "game/characters/character_customization.h"
#include "game/designer/steps/tray_state.h"
#include "game/designer/widgets/tray.h"

class CustomizationSet;
class IAppearanceEditorService;

class ClothingDesignerTemplatesUI : public ClothingDesignerTray {
  DESCRIBED;

 public:
  Event<Handle<ClothingDesignerTemplate>> TemplateSelected;  // tapped

  void SetTemplates(std::vector<Handle<ClothingDesignerTemplate>> templates);

 protected:
  void OnCellClicked(ClothingDesignerCarousel::Cell cell) override;

 private:
  std::vector<Handle<ClothingDesignerTemplate>> _templates;
};

class TemplatesState : public ClothingDesignerTrayState {
 public:
  explicit TemplatesState(ClothingDesignerContext& context);
  ~TemplatesState() override;

 protected:
  Ref<ClothingDesignerTray> Tray() const override { return _tray; }
  void OnTrayShowing() override;
  void OnTrayShown() override;
  void OnTrayHiding() override;
  void OnTrayHidden() override;
  bool CanLeave() const override { return !_isApplying; }
  void OnLeft() override;
  void ShowWayOn() override;

 private:
  void OnTemplateSelected(Handle<ClothingDesignerTemplate> cut);
  void PutOn(IAppearanceEditorService& editor, const Outfit& outfit);
  void OnCharacterLoaded(Ref<ICharacterInstance> character);
  void StartBuilder();
  void DressIconCharacter(const Outfit& pieces);
  void DropIconCharacter();
  void OnIconCharacterLoaded(Ref<ICharacterInstance> character);

  Ref<ClothingDesignerTemplatesUI> _tray;
  Outfit _before;            // what the doll has come in: it goes under each cut
  bool _isApplying = false;  // the doll is being dressed
  std::unique_ptr<CustomizationSet> _iconOutfit;
};
