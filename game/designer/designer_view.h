#pragma once
// ClothingDesignerView: the screen in which a child makes clothes.
//
//   OpenClothingDesigner("Velvetine", "GO_TO_DORMROOM");       // game/characters/designs
//
// "REVERT_ACTION" leads back, with the result: "CLOTHING_DESIGNER_SUCCESS", and "CHARACTER_ID", who was there. With a
// known "CHARACTER_ID" nobody is asked whom the clothes are for.
#include <memory>
#include <set>

#include "assets/asset_ref.h"
#include "game/core/time/timer.h"
#include "game/designer/designer.h"
#include "game/scene/tags/tag.h"
#include "game/ui/flow/view.h"
#include "scene/scenes.h"

class CanvasGroup;
class ClothingDesignerStepPips;
class SceneSource;
class Template;

class ClothingDesignerView : public View {
  DESCRIBED;

 public:
  Event<Ref<ClothingDesignerView>, Ref<IState>> StateEntered, StateExited;
  Event<const std::string&> StateConfirmButtonClicked;  // with the step that is left by it
  Event<ClothingDesigner&> ViewEntered;                 // the child sees it
  Event<> InventoryFull;                                // a design must go for the new one

  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;
  void OnViewClosed() override;
  void OnBackButtonReleased();

 protected:
  void OnDestroyed() override;

 private:
  void BuildDesigner(bool isCharacterGiven);
  void AddStep(std::shared_ptr<ClothingDesignerState> step, bool isCompletable = false);
  void OnConfirmButtonClicked();
  void Step(bool (ClothingDesigner::*move)());
  void KeepBegun() const;
  void StepForward() { Step(&ClothingDesigner::TryGoToNextState); }
  void StepBack() { Step(&ClothingDesigner::TryGoToPreviousState); }
  void Close();
  void OnLoadingScreenHidden();
  void End();

  Handle<ClothingDesignerViewAsset> _data;
  AssetRef<SceneSource> _trayIconCaptureSceneReference, _outfitIconCaptureSceneReference;
  Ref<ClothingDesignerUI> _ui;
  Ref<ClothingDesignerCameraHandler> _cameraHandler;
  Ref<ClothingDesignerAudioManager> _audioManager;
  Ref<ClothingDesignerParticleEffect> _sparkles;
  Ref<ClothingDesignerStepPips> _stepPips;
  Ref<CanvasGroup> _canvasGroup;
  Ref<SceneObject> _characterParent, _lightShaft;
  Handle<Template> _poof;
  std::string _loadingScreenID;   // empty: the usual one
  Tag _omittedRendererTag;        // what bears it is left out of a garment's picture
  int _inventoryCapacity = 10;    // a design more, and one must go
  float _inventoryExitDelay = 0;  // seconds, for the bin to chew

  std::string _closeFlowAction;
  ClothingDesignerContext _context;
  std::unique_ptr<StateMachine> _machine;
  std::unique_ptr<ClothingDesigner> _designer;
  std::set<std::string> _completableSteps;  // each lights a pip
  AutoTimer _keeping{this, 0.2f};  // while a finger turns the wheel of colours, the garment changes in each frame
  Scene _previousScene;
};
