#pragma once
// CharactersState: who is it for? A row of dolls along the lower edge; the one that was tapped comes onto the board and
// greets. With a doll that was brought along nobody is asked, and the step passes by.
#include "game/core/time/timer.h"
#include "game/designer/designer.h"
#include "game/designer/widgets/tray.h"

class CanvasRect;
class LinearLayout;
class Template;

class ClothingDesignerCharactersUI : public ClothingDesignerTray {
  DESCRIBED;

 public:
  Event<const std::string&> CharacterSelected;  // tapped

  void SetCharacters(const std::vector<std::string>& ids);  // as many as there are; a row too long ends in half a doll

 protected:
  void OnCellAdded(ClothingDesignerCarousel::Cell cell) override;
  void OnCellClicked(ClothingDesignerCarousel::Cell cell) override;

 private:
  void AdjustSpacing();
  void ShowOutline(ClothingDesignerCarousel::Cell cell);

  float _celSizeMultiplier = 3;  // of the room that a doll takes in the rooms' tray
  Ref<LinearLayout> _layoutGroup;
  Ref<CanvasRect> _viewportRect;
  bool _hasAdjustedSpacing = false;
};

class CharactersState : public ClothingDesignerState {
 public:
  CharactersState(ClothingDesignerContext& context, Ref<SceneObject> spotlight, Handle<Template> puff);
  ~CharactersState() override;

  std::function<void()> SkipBackward, SkipForward;  // both, if the doll was brought along

  void Enter() override;
  void Exit() override;

 private:
  static constexpr float InitialIdleBreakTime = 10, IdleBreakRepeatTime = 10;  // seconds
  void SelectCharacter(const std::string& id);
  void DropCharacter();
  void OnCharacterLoaded(Ref<ICharacterInstance> character);
  void OnIdleBreak();
  void OnTrayHidden();

  Ref<SceneObject> _spotlight;
  Handle<Template> _puff;
  std::shared_ptr<AppearanceEditorService> _editor;
  Ref<ClothingDesignerCharactersUI> _tray;
  AutoTimer _idleBreakTimer{this};
};
