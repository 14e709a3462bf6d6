#pragma once
// DressUpView: the wardrobe. A doll of the room stands before a blurred picture of it, and a child dresses it.
//
//   TriggerAction("GO_TO_CHARACTER_EDITOR", {{"SUBJECT", "Velvetine"}, {"STAGE_CHARACTER", doll}})
//
// ICharacterEditorService asks for that. While the screen lives, the doll's IAppearanceEditorService is the one of
// CoreServices. Each change of clothes is saved at once; at the end the doll's picture in its tray is taken anew.
// Without a doll, or without a room behind it, it closes as soon as it has opened.
#include "game/characters/dress_up/transitions.h"
#include "game/ui/flow/view.h"
#include "scene/scenes.h"

class AppearanceEditorData;
class CanvasGroup;
class CustomizationSet;
class DressUpCarousel;
class DressUpCloseButton;
class DressUpClothingDesignerButton;
class SceneSource;

class DressUpView : public View {
  DESCRIBED;

 public:
  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;
  void CloseView(const FlowParameters& parameters) override;
  void OnViewClosed() override;

 protected:
  void OnDestroyed() override;

 private:
  void BuildStateMachine(const FlowParameters& parameters);
  void OnCharacterLoaded(Ref<ICharacterInstance> character);
  void OnAppearanceChanged() const;
  void OnOutfitLoaded(Ref<CustomizationSet> outfit) const;
  void OnIntroExited();
  Routine Leave();
  void FinishClosing();
  void TakePicture();
  void End();

  AssetRef<AppearanceEditorData> _appearanceEditorDataReference;
  AssetRef<SceneSource> _iconCaptureReference;
  Ref<BlurScreenshotController> _blurController;
  Ref<CanvasGroup> _canvasGroup;
  Ref<SceneObject> _characterAnchor, _characterCameraTransform, _lightShaft;
  Handle<Template> _puff;
  Ref<CharacterPreviewRotator> _rotator;
  Ref<DressUpCloseButton> _closeButton;
  Ref<DressUpClothingDesignerButton> _clothingDesignerButton;
  Ref<DressUpCarousel> _carousel;

  std::string _characterID;
  DressUpStage _stage;
  StateMachine _stateMachine{this};
  std::shared_ptr<DressUpTransitionIn> _introState;
  std::shared_ptr<DressUpTransitionOut> _outroState;
  Request<Scene> _iconCapture;
  bool _isClosing = false;
};
