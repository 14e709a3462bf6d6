// CatwalkBehaviour: who is put onto the catwalk strikes a pose, and the lights go on. A button offers to make clothes
// for it, if there is a place where that is done; a tap on the doll hides and shows the button.
//
//   "CatwalkBehaviour": { "DressUpAnimationsNames": ["Curtsy", "Hurrah"], "RevertAction": "GO_TO_DORMROOM",
//                         "LightsAnimator": "Lights", "VfxWave": "Stars/ParticleSystem", ... }
//   "wire": [{ "on": "Top/Anchor.AttachmentAdded", "call": "CatwalkBehaviour.OnCharacterAttached" },
//            { "on": "Top/Anchor.AttachmentRemoved", "call": "CatwalkBehaviour.OnCharacterDetached" }]
#include "animation/animator.h"
#include "animation/clip_player.h"
#include "game/characters/character_instance.h"
#include "game/characters/designs/open_clothing_designer.h"
#include "game/characters/editor/character_editor_service.h"
#include "game/core/services/core_services.h"
#include "game/core/time/timer.h"
#include "game/core/values/lists.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/stage_characters/character_handler.h"
#include "game/touch/pointer_trigger.h"
#include "game/ui/buttons/vui_button.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/visuals/animators/animator_handler.h"
#include "object/type.h"
#include "render/particles/particles.h"

class CatwalkBehaviour : public Component {
  DESCRIBED;

 public:
  void OnCharacterAttached(Ref<IAnchor> anchor, Ref<IAttachment> attachment);
  void OnCharacterDetached(Ref<IAnchor> anchor, Ref<IAttachment> attachment);
  void OnClothingDesignedButtonClicked();

 protected:
  void OnWake() override;
  void OnStart() override { ShowLights(); }  // before, their animator may not have heard of it

 private:
  void OnLoadingScreenHidden();
  void OnCharacterClicked() { SetButtonShown(!_isShowingClothingDesignerButton); }
  void HideButton() { SetButtonShown(false); }
  void SetButtonShown(bool isShown);
  void ShowLights();
  static const FlowParameters* CameWith();  // null: by no screen

  std::vector<std::string> _dressUpAnimationsNames;  // triggers of a doll
  std::string _revertAction;
  Ref<VUIButton> _button;
  Ref<Animator> _buttonAnimator, _lightsAnimator;
  Ref<ClipPlayer> _pingAnimation;
  float _clothingDesignerButtonTimeout = 7;  // seconds
  Ref<ParticleSystem> _vfxCatwalk, _vfxWave;
  Event<> _backFromClothingDesignerCompletion;

  Ref<CharacterHandler> _attachedCharacter;
  Ref<PointerTrigger> _attachedCharacterPointerTrigger;
  AutoTimer _clothingDesignerButtonTimer{this};
  bool _hasWelcomed = false;  // who has come back from the designer with the room
  bool _isShowingClothingDesignerButton = false;
};

TYPE(CatwalkBehaviour, "Vantor.VIX.Content.Catwalk.CatwalkBehaviour") {
  type.Base<Component>();
  type.Field("DressUpAnimationsNames", &CatwalkBehaviour::_dressUpAnimationsNames);
  type.Field("RevertAction", &CatwalkBehaviour::_revertAction);
  type.Field("Button", &CatwalkBehaviour::_button);
  type.Field("ButtonAnimator", &CatwalkBehaviour::_buttonAnimator);
  type.Field("ClothingDesignerButtonTimeout", &CatwalkBehaviour::_clothingDesignerButtonTimeout);
  type.Field("PingAnimation", &CatwalkBehaviour::_pingAnimation);
  type.Field("LightsAnimator", &CatwalkBehaviour::_lightsAnimator);
  type.Field("VfxCatwalk", &CatwalkBehaviour::_vfxCatwalk);
  type.Field("VfxWave", &CatwalkBehaviour::_vfxWave);
  type.Event("BackfromClothingDesignerCompletion", &CatwalkBehaviour::_backFromClothingDesignerCompletion);
  type.Method("OnCharacterAttached", &CatwalkBehaviour::OnCharacterAttached);
  type.Method("OnCharacterDetached", &CatwalkBehaviour::OnCharacterDetached);
  type.Method("OnClothingDesignedButtonClicked", &CatwalkBehaviour::OnClothingDesignedButtonClicked);
}

// ---- A doll comes and goes ----

void CatwalkBehaviour::OnWake() {
  if (_lightsAnimator) _lightsAnimator->KeepStateWhenInactive = true;
  _clothingDesignerButtonTimer.Completed.Add(this, &CatwalkBehaviour::HideButton);
  if (IsLoadingScreenActive())
    CoreServices::Get<ILoadingScreensService>()->LoadingScreenHidden.Add(this,
                                                                         &CatwalkBehaviour::OnLoadingScreenHidden);
}

// Who was found on the catwalk is attached perhaps before this has woken.
void CatwalkBehaviour::OnCharacterAttached(Ref<IAnchor>, Ref<IAttachment> attachment) {
  const Ref<SceneObject> doll = attachment->Root();
  const auto character = doll ? doll->GetComponent<CharacterHandler>() : nullptr;
  if (!character) return;
  if (_attachedCharacterPointerTrigger)
    _attachedCharacterPointerTrigger->Clicked.Remove(this, &CatwalkBehaviour::OnCharacterClicked);
  _attachedCharacter = character;
  const FlowParameters* came = CameWith();
  const std::string* from = came ? came->Find<std::string>("FROM") : nullptr;
  if (std::exchange(_hasWelcomed, true) || !from || *from != "CLOTHING_DESIGNER") {
    SetButtonShown(true);
    if (const auto animators = doll->GetComponent<AnimatorHandler>(); animators && !_dressUpAnimationsNames.empty())
      animators->SetTrigger(GetRandom(_dressUpAnimationsNames));
  }
  ShowLights();
  _attachedCharacterPointerTrigger = doll->GetComponent<PointerTrigger>();
  if (_attachedCharacterPointerTrigger)
    _attachedCharacterPointerTrigger->Clicked.Add(this, &CatwalkBehaviour::OnCharacterClicked);
}

void CatwalkBehaviour::OnCharacterDetached(Ref<IAnchor>, Ref<IAttachment> attachment) {
  const Ref<SceneObject> doll = attachment->Root();
  if (!_attachedCharacter || !doll || doll->GetComponent<CharacterHandler>() != _attachedCharacter) return;
  if (_attachedCharacterPointerTrigger)
    _attachedCharacterPointerTrigger->Clicked.Remove(this, &CatwalkBehaviour::OnCharacterClicked);
  _attachedCharacterPointerTrigger = {};
  _attachedCharacter = {};
  SetButtonShown(false);
  ShowLights();
}

void CatwalkBehaviour::ShowLights() {
  const bool areOn = bool(_attachedCharacter);
  if (_lightsAnimator) _lightsAnimator->SetTrigger(areOn ? "Start" : "Idle");
  if (_vfxWave) areOn ? _vfxWave->Play() : _vfxWave->Stop();
}

// ---- The designer ----

void CatwalkBehaviour::SetButtonShown(bool isShown) {
  if (isShown && !HasClothingDesigner()) return;
  _clothingDesignerButtonTimer.Reset();
  if (isShown) {
    _clothingDesignerButtonTimer.SetDuration(_clothingDesignerButtonTimeout);
    _clothingDesignerButtonTimer.Start();
  }
  if (std::exchange(_isShowingClothingDesignerButton, isShown) == isShown) return;
  if (_buttonAnimator) _buttonAnimator->SetTrigger(isShown ? "PopIn" : "PopOut");
  if (isShown && _pingAnimation) _pingAnimation->Play();
}

// Only a button that leads somewhere is gone with the room.
void CatwalkBehaviour::OnClothingDesignedButtonClicked() {
  if (!_attachedCharacter || !_attachedCharacter->CharacterInstance()) return;
  using EditorState = ICharacterEditorService::EditorState;
  const auto wardrobe = CoreServices::Get<ICharacterEditorService>();
  if (wardrobe && wardrobe->State() != EditorState::Closed) return;  // a finger may still meet it behind that
  const bool isLeaving = OpenClothingDesigner(_attachedCharacter->CharacterInstance()->ID(), _revertAction);
  if (_button) _button->SetInteractable(!isLeaving);
  SetButtonShown(false);
}

void CatwalkBehaviour::OnLoadingScreenHidden() {
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenHidden.Remove(this, &CatwalkBehaviour::OnLoadingScreenHidden);
  const FlowParameters* came = CameWith();
  const bool* hasMade = came ? came->Find<bool>("CLOTHING_DESIGNER_SUCCESS") : nullptr;
  const std::string* wearer = came ? came->Find<std::string>("CHARACTER_ID") : nullptr;
  const auto doll = _attachedCharacter ? _attachedCharacter->CharacterInstance() : nullptr;
  if (!doll || !hasMade || !*hasMade || !wearer || *wearer != doll->ID()) return;
  if (_vfxCatwalk) _vfxCatwalk->Play();
  _backFromClothingDesignerCompletion();
}

const FlowParameters* CatwalkBehaviour::CameWith() {
  const Ref<View> view = FlowManager::IsInstanceNull() ? Ref<View>() : FlowManager::Instance().CurrentView();
  return view ? &view->Parameters() : nullptr;
}
