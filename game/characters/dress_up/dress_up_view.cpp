// DressUpView: the wardrobe. A doll of the room stands before a blurred picture of it, and a child dresses it.
//
//   TriggerAction("GO_TO_CHARACTER_EDITOR", {{"SUBJECT", "Velvetine"}, {"STAGE_CHARACTER", doll}})
//
// ICharacterEditorService asks for that. While the screen lives, the doll's IAppearanceEditorService is the one of
// CoreServices. Each change of clothes is saved at once; at the end the doll's picture in its tray is taken anew.
// Without a doll, or without a room behind it, it closes as soon as it has opened.
#include <algorithm>

#include "assets/scene_source.h"
#include "assets/template.h"
#include "canvas/canvas.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/customization_set.h"
#include "game/characters/dress_up/dress_up_buttons.h"
#include "game/characters/dress_up/dress_up_carousel.h"
#include "game/characters/dress_up/transitions.h"
#include "game/characters/editor/appearance_editor.h"
#include "game/characters/editor/character_editor_service.h"
#include "game/characters/icons/character_capture_in_game.h"
#include "game/characters/icons/character_icon_utilities.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/persistence/records/record_store.h"
#include "game/platform/performance/benchmarking_service.h"
#include "game/scene/registry/registry_service.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/view.h"
#include "game/visuals/particles/passing_effect.h"
#include "object/guard.h"
#include "object/log.h"
#include "object/type.h"
#include "render/camera.h"
#include "scene/scenes.h"

// Closing takes a detour. OnViewClosed does not call its base: it goes on to FinishClosing, from
// there through the outro to End, and only End calls View::OnViewClosed. Any new way out has to
// reach End, or the base never hears that the view has closed.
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
  // Shared by the view and both transitions. If its Editor is null, there is nothing to dress, and
  // the methods for opening and closing take their short way.
  DressUpStage _stage;
  StateMachine _stateMachine{this};
  std::shared_ptr<DressUpTransitionIn> _introState;
  std::shared_ptr<DressUpTransitionOut> _outroState;
  Request<Scene> _iconCapture;
  // Set while closing waits for a doll that is still loading.
  bool _isClosing = false;
};

TYPE(DressUpView, "Vantor.VIX.DressUp.DressUpView") {
  type.Base<View>();
  type.Field("AppearanceEditorDataReference", &DressUpView::_appearanceEditorDataReference);
  type.Field("IconCaptureReference", &DressUpView::_iconCaptureReference);
  type.Field("BlurController", &DressUpView::_blurController);
  type.Field("CanvasGroup", &DressUpView::_canvasGroup);
  type.Field("CharacterAnchor", &DressUpView::_characterAnchor);
  type.Field("CharacterCameraTransform", &DressUpView::_characterCameraTransform);
  type.Field("LightShaft", &DressUpView::_lightShaft);
  type.Field("Puff", &DressUpView::_puff);
  type.Field("Rotator", &DressUpView::_rotator);
  type.Field("CloseButton", &DressUpView::_closeButton);
  type.Field("ClothingDesignerButton", &DressUpView::_clothingDesignerButton);
  type.Field("Carousel", &DressUpView::_carousel);
}

void DressUpView::OnViewLoaded(const FlowParameters& parameters) {
  View::OnViewLoaded(parameters);
  if (const auto* id = parameters.Find<std::string>(CharacterEditorFlowParameters::Subject)) _characterID = *id;
  // Returning here leaves _stage.Editor null, which OnViewOpened takes as the sign to leave again.
  // The same goes for an editor that could not be made below.
  if (!RoomCamera()) return Log::Error("There is no room in which a doll could be dressed", this);
  Guarded(this, [this] {  // the id may be anybody's
    _stage.Editor =
        std::make_shared<AppearanceEditorService>(_characterID, *_characterAnchor, _appearanceEditorDataReference);
  });
  if (!_stage.Editor) return;
  // Comes before the listeners, because OnCharacterLoaded compares the current state with
  // _introState.
  BuildStateMachine(parameters);
  // Asked for now, so that the scene has the whole visit to load before TakePicture needs it. If
  // it fails, dressing goes on and only the new picture is missing.
  _iconCapture = _iconCaptureReference.LoadScene();
  if (_iconCapture.IsValid())
    _iconCapture.Completed().Add(this, [this] {
      if (_iconCapture.Error()) Log::Error("Dolls keep their pictures: " + ErrorText(_iconCapture.Error()));
    });

  _stage.Editor->CharacterLoaded.Add(this, &DressUpView::OnCharacterLoaded);
  _stage.Editor->AppearanceChanged.Add(this, &DressUpView::OnAppearanceChanged);
  _stage.Editor->AppearanceChangedAndLoaded.Add(this, &DressUpView::OnOutfitLoaded);
  // Must stand before the carousel is initialized: without the service
  // CharacterEditCarouselInventory returns no items, and tabs would be hidden as empty.
  CoreServices::Set<IAppearanceEditorService>(*_stage.Editor);

  _carousel->Initialize();  // it asks for the editor
  const auto* from = parameters.Find<std::string>(ActionNode::FromParam);
  if (_clothingDesignerButton) _clothingDesignerButton->Initialize(_characterID, from ? *from : FromViewKey);
  // The doll cannot be turned during the intro; OnIntroExited switches this on.
  if (_rotator) _rotator->ToggleStatus(false);
}

// Everything the transitions work with is put into _stage first, and then they are made from it.
void DressUpView::BuildStateMachine(const FlowParameters& parameters) {
  const auto* doll = parameters.Find<Ref<SceneObject>>(CharacterEditorFlowParameters::StageCharacter);
  _stage.RoomCamera = RoomCamera();
  _stage.Camera = _characterCameraTransform->GetComponent<Camera>();
  _stage.CharacterAnchor = _characterAnchor;
  _stage.LightShaft = _lightShaft;
  _stage.Blur = _blurController;
  _stage.Rotator = _rotator;
  _stage.Puff = _puff;
  // Without a doll in the parameters this gets a null reference. Such a StageDoll has no root,
  // does nothing when put away and counts as back at once.
  _stage.Doll = std::make_unique<StageDoll>(doll ? *doll : Ref<SceneObject>());
  if (LevelOf(Benchmarks::Memory) == PerformanceLevel::Low)
    _stage.Room.emplace(std::vector<std::string>{"Props", "Scenery"});

  _stateMachine.SetName("DressUpView");
  _introState = std::make_shared<DressUpTransitionIn>(_stage);
  _introState->Exited.Add(this, &DressUpView::OnIntroExited);
  _outroState = std::make_shared<DressUpTransitionOut>(_stage);
  _outroState->Exited.Add(this, &DressUpView::End);
  _stateMachine.Add(_introState);
  _stateMachine.Add(std::make_shared<::State>("CharacterEditorIdle"));
  _stateMachine.Add(_outroState);
}

void DressUpView::OnViewOpened() {
  View::OnViewOpened();
  if (!_stage.Editor) return void(StartRoutine(Leave()));
  _stateMachine.SetAutoUpdateEnabled(true);
  _stateMachine.SetState(_introState->Name());
  if (_closeButton) _closeButton->OwnObject().SetActive(true);
}

void DressUpView::OnCharacterLoaded(Ref<ICharacterInstance> character) {
  // Only the doll that comes during the intro is handed on. One that is loaded later, after the
  // state has changed, is not introduced again.
  if (character && _stateMachine.GetState().Get() == _introState.get()) _introState->OnCharacterLoaded(*character);
  // If the screen was closed while the doll was loading, OnViewClosed has left the rest to this
  // line.
  if (_isClosing) FinishClosing();
}

// Who looks away turns round for glasses: nobody could see them.
void DressUpView::OnAppearanceChanged() const {
  const Ref<CustomizationSet> outfit = _stage.Editor->GetCustomizationSet();
  const Outfit worn = outfit ? outfit->Customizations() : Outfit();
  const auto isFace = [](const std::string& region) { return region == "Eyes" || region == "Cheeks"; };
  // Only the last entry of the outfit is looked at, and emptiness has to be tested before back()
  // is called. A hat whose regions name neither Eyes nor Cheeks leaves the doll as it stands.
  if (!_rotator || worn.empty() || std::ranges::none_of(worn.back()->Region, isFace)) return;
  // The target is a point one unit in front of the anchor along its own z axis. An unrotated
  // anchor at (2, 0, 5) gives (2, 0, 6).
  _rotator->TurnTowards(_characterAnchor->Position() + _characterAnchor->Rotation() * Vec3(0, 0, 1));
}

// The editor itself would write it at the end only, and a tablet may be switched off before.
void DressUpView::OnOutfitLoaded(Ref<CustomizationSet> outfit) const {
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  const auto room = CoreServices::Get<ICharacterEditorService>();
  // Without changes nothing is written, so an outfit that has merely been loaded does not touch
  // the records.
  if (!outfit || !outfits || !room || !room->HasChanges()) return;
  outfit->Save(outfits->GetCurrentCustomizationSetPath(_characterID));
  RecordStore::Commit();
}

void DressUpView::OnIntroExited() {
  _introState->Exited.Remove(this, &DressUpView::OnIntroExited);
  if (_rotator) _rotator->ToggleStatus(true);
  // The intro can end without a doll having come. Then there is nothing to dress, and the editor
  // is asked to close.
  if (_stage.Character()) return;
  Log::Error("There is no " + _characterID + " to be dressed", this);
  if (const auto editor = CoreServices::Get<ICharacterEditorService>()) editor->CloseEditor();
}

// ---- The way out ----

// There is nothing to be done here. Screens cannot change while they change.
Routine DressUpView::Leave() {
  RoutineWait open = Until([] { return !FlowManager::Instance().IsBusy(); });
  co_await open;
  const auto room = CoreServices::Get<ICharacterEditorService>();
  // The editor service is asked to close only if it counts itself as opened. Otherwise the flow is
  // used directly: back to the view behind if that is another one and still on the stack, else to
  // the main menu.
  if (room && room->State() == ICharacterEditorService::EditorState::Opened) {
    room->CloseEditor();
  } else {
    const bool isRoomBehind = FromViewKey != Key && FlowManager::Instance().IsViewOnTheStack(FromViewKey);
    FlowManager::Instance().TriggerAction(isRoomBehind ? CharacterEditorFlowActions::CloseView : "GO_TO_MAIN_MENU");
  }
}

void DressUpView::CloseView(const FlowParameters& parameters) {
  // Done before the base starts to close, so that no further tap changes clothes on the way out.
  if (_canvasGroup) _canvasGroup->SetInteractable(false);
  View::CloseView(parameters);
}

void DressUpView::OnViewClosed() {
  _isClosing = true;
  // A doll that is still loading is waited for, since FinishClosing quits the editor and takes the
  // doll's picture.
  if (!_stage.Editor || !_stage.Editor->IsCharacterLoading()) FinishClosing();
}

void DressUpView::FinishClosing() {
  // Cleared first, so that another loaded doll cannot start the closing a second time.
  _isClosing = false;
  if (!_stage.Editor) return End();
  _stage.Editor->CharacterLoaded.Remove(this, &DressUpView::OnCharacterLoaded);
  _stage.Editor->OnQuit();
  TakePicture();
  // On the way to the designer the outro and the final save are left out. Changes of clothes have
  // been saved by OnOutfitLoaded as they came, and the picture has just been taken.
  const bool isToDesigner = FlowManager::Instance().LastUsedActionKey().find("CLOTHING_DESIGNER") != std::string::npos;
  if (isToDesigner) return End();
  _stage.Editor->Save();
  RecordStore::Commit();
  // End follows when this state exits, as BuildStateMachine has arranged.
  _stateMachine.SetState(_outroState->Name());
}

// For its tray.
void DressUpView::TakePicture() {
  const Ref<ICharacterInstance> character = _stage.Character();
  const Scene scene = _iconCapture.Result();
  const auto studio = scene ? FindRootComponent<IIconCaptureInGame>(scene) : nullptr;
  // If the scene has not arrived, failed to load or has no studio among its root objects, the doll
  // keeps its former picture.
  if (!character || !studio) return;
  const CapturedIcon icon =
      studio->CaptureIcon(_characterID, *character->Root(), character->Renderers(), character->Animators());
  const Request<> kept = CharacterIconUtilities::KeepIcon(_characterID, icon);
  kept.Completed().Add(this, [] { RecordStore::Commit(); });  // the outfit's commit has gone without it
}

// The screen goes some frames before the room's doll shows itself: until then its likeness stands there.
void DressUpView::End() {
  // End is reached through the outro or directly from FinishClosing. Without the listener a late
  // exit cannot run it twice. _outroState is null if no editor was ever made.
  if (_outroState) _outroState->Exited.Remove(this, &DressUpView::End);
  const auto room = CoreServices::Get<ICharacterEditorService>();
  if (_stage.Editor) CoreServices::Remove<IAppearanceEditorService>(*_stage.Editor, false);
  if (_stage.Editor && _stage.Character() && room && _stage.RoomCamera) {
    SceneObject& anchor = *_characterAnchor;
    // Taken out of the view with its place in the world kept, then moved into the room camera's
    // scene, so that the likeness does not go down with the screen.
    anchor.SetParent({}, Keep::World);
    Scenes::MoveTo(_stage.RoomCamera->OwnObject().GetScene(), anchor);
    const Handle<Template> puff = _stage.Doll->IsHeld() ? _puff : nullptr;
    // The captured editor keeps the likeness alive until the room reports that the editor has
    // closed. It is let go before the anchor on which it was built is destroyed, and the lambda is
    // mutable for that reason.
    room->EditorClosed.Add(&anchor, [&anchor, puff, editor = _stage.Editor]() mutable {
      ShowPassingEffect(puff, anchor.Position());
      editor = nullptr;
      DestroyLater(anchor);
    });
  }
  // Gives up the view's own share only; the listener above may still hold the editor.
  _stage.Editor = nullptr;
  View::OnViewClosed();
}

void DressUpView::OnDestroyed() {
  View::OnDestroyed();
  _stateMachine.SetAutoUpdateEnabled(false);
  if (_stage.Room) _stage.Room->ActivateProbes();  // whatever has ended this screen
  _iconCapture.Release();
}
