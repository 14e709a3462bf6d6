// BlackboardBehaviour: shows what to do next of the recipe that its handler leads through. All boards of a handler show
// the same.
//
//   "BlackboardBehaviour": { "SeriesHandlerID": "MenuOfTheDayScreen", "HintParent": "Picture",
//                            "Surface": "Model/Slate",
//                            "NewStepVFX": { "ParticleSystem": "Chalk", "TextureSwapDelay": 0.5 } }
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "BlackboardBehaviour.OnTapped" }]
#include "assets/template.h"
#include "game/audio_video/sounds/audio_player.h"
#include "game/core/services/core_services.h"
#include "game/core/time/timer.h"
#include "game/props/menu_board/blackboard_hint_series_handler.h"
#include "game/scene/triggers/inactivity_behaviour.h"
#include "game/visuals/displays/template_display.h"
#include "object/log.h"
#include "object/type.h"
#include "render/material.h"
#include "render/particles/particles.h"
#include "render/texture.h"

class BlackboardBehaviour : public Component {
  DESCRIBED;

 public:
  // What covers the change from one picture to the next.
  struct StepVFX {
    Ref<::ParticleSystem> ParticleSystem;
    Handle<Texture> NewTexture;  // of the board meanwhile, without any picture
    float TextureSwapDelay = 0;  // seconds
    int32_t AudioIndex = 0;
  };

  Event<> StepStarted;  // any but the first one of a recipe
  bool IsPayoff() const {
    const Ref<IStepSeries> recipe = Recipe();
    return recipe && recipe->IsCompleted();
  }
  void OnTapped();

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Ref<IStepSeries> Recipe() const { return _seriesHandler ? _seriesHandler->StepSeries() : Ref<IStepSeries>(); }
  void OnSeriesStarted(Ref<IStepSeries>, Ref<IStepSeriesHandler>) { Follow(Recipe()); }
  void OnStepStarted(Ref<IStep>, Ref<IStepSeries>) {
    ShowStep();
    StepStarted();
  }
  void Follow(Ref<IStepSeries> recipe);
  void ShowStep();
  void OnPictureMade(Ref<SceneObject> picture);
  void Uncover();
  void SetTexture(const Handle<Texture>& texture) {
    if (_surface) _surface->OwnMaterials()[0]->Set("_MainTex", texture);
  }

  std::string _seriesHandlerID;
  Ref<SceneObject> _hintParent;
  Ref<Renderer> _surface;
  Ref<AudioPlayer> _audioPlayer;
  StepVFX _newStepVFX, _payoffStepVFX;
  Event<> _tappedFirst, _tappedIncomplete, _tappedComplete;

  Ref<IStepSeriesHandler> _seriesHandler;
  Ref<IStepSeries> _followed;
  std::unique_ptr<TemplateDisplay> _shown = std::make_unique<TemplateDisplay>(),
                                   _next = std::make_unique<TemplateDisplay>();
  AutoTimer _timer{this};  // until the next one is seen
  Handle<Texture> _originalTexture;
};

// Lets an InactivityBehaviour of the board run from a payoff on until the first step of the next recipe is done.
class CompletedBlackboardInactivity : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    if (!_blackboardBehaviour || !_inactivityBehaviour) return;
    if (_blackboardBehaviour->IsPayoff()) _inactivityBehaviour->SetMonitoring(true);
    _blackboardBehaviour->StepStarted.Add(this, &CompletedBlackboardInactivity::OnStepStarted);
  }
  void OnDisabled() override {
    if (_inactivityBehaviour) _inactivityBehaviour->SetMonitoring(false);
    if (_blackboardBehaviour)
      _blackboardBehaviour->StepStarted.Remove(this, &CompletedBlackboardInactivity::OnStepStarted);
  }

 private:
  void OnStepStarted() { _inactivityBehaviour->SetMonitoring(_blackboardBehaviour->IsPayoff()); }
  Ref<BlackboardBehaviour> _blackboardBehaviour;
  Ref<InactivityBehaviour> _inactivityBehaviour;
};

TYPE(BlackboardBehaviour::StepVFX, "Vantor.VIX.Content.MenuOfTheDayScreen.StepVFX") {
  type.Field("ParticleSystem", &BlackboardBehaviour::StepVFX::ParticleSystem);
  type.Field("NewTexture", &BlackboardBehaviour::StepVFX::NewTexture);
  type.Field("TextureSwapDelay", &BlackboardBehaviour::StepVFX::TextureSwapDelay).NonNegative();
  type.Field("AudioIndex", &BlackboardBehaviour::StepVFX::AudioIndex);
}
TYPE(BlackboardBehaviour, "Vantor.VIX.Content.MenuOfTheDayScreen.BlackboardBehaviour") {
  type.Base<Component>();
  type.Field("SeriesHandlerID", &BlackboardBehaviour::_seriesHandlerID);
  type.Field("HintParent", &BlackboardBehaviour::_hintParent);
  type.Field("Surface", &BlackboardBehaviour::_surface);
  type.Field("AudioPlayer", &BlackboardBehaviour::_audioPlayer);
  type.Field("NewStepVFX", &BlackboardBehaviour::_newStepVFX);
  type.Field("PayoffStepVFX", &BlackboardBehaviour::_payoffStepVFX);
  type.Event("TappedFirst", &BlackboardBehaviour::_tappedFirst);
  type.Event("TappedIncomplete", &BlackboardBehaviour::_tappedIncomplete);
  type.Event("TappedComplete", &BlackboardBehaviour::_tappedComplete);
  type.Method("OnTapped", &BlackboardBehaviour::OnTapped);
}
TYPE(CompletedBlackboardInactivity, "Vantor.VIX.Content.MenuOfTheDayScreen.CompletedBlackboardInactivity") {
  type.Base<Component>();
  type.Field("BlackboardBehaviour", &CompletedBlackboardInactivity::_blackboardBehaviour);
  type.Field("InactivityBehaviour", &CompletedBlackboardInactivity::_inactivityBehaviour);
}

void BlackboardBehaviour::OnWake() {
  _timer.Completed.Add(this, &BlackboardBehaviour::Uncover);
  for (const auto& display : {_shown.get(), _next.get()})
    display->Arrived.Add(this, &BlackboardBehaviour::OnPictureMade);
  if (_surface) _originalTexture = _surface->OwnMaterials()[0]->Get<Handle<Texture>>("_MainTex");
}

void BlackboardBehaviour::OnEnabled() {
  const auto service = CoreServices::Get<IStepByStepService>();
  _seriesHandler = service ? service->GetStepSeriesHandler(_seriesHandlerID) : nullptr;
  if (!_seriesHandler) return;
  _seriesHandler->SeriesStarted.Add(this, &BlackboardBehaviour::OnSeriesStarted);
  Follow(Recipe());
}

void BlackboardBehaviour::OnDisabled() {
  Follow({});
  if (_seriesHandler) _seriesHandler->SeriesStarted.Remove(this, &BlackboardBehaviour::OnSeriesStarted);
  _seriesHandler = {};
  _timer.Reset();
  SetTexture(_originalTexture);
  _shown->Clear();
  _next->Clear();
}

void BlackboardBehaviour::Follow(Ref<IStepSeries> recipe) {
  if (_followed) _followed->StepStarted.Remove(this, &BlackboardBehaviour::OnStepStarted);
  _followed = recipe;
  if (!recipe) return;
  recipe->StepStarted.Add(this, &BlackboardBehaviour::OnStepStarted);
  ShowStep();
}

// What is on the board stays there until the next picture has been loaded.
void BlackboardBehaviour::ShowStep() {
  const Ref<IStep> step = Recipe()->CurrentStep();
  const std::vector<AssetRef<Template>> pictures = step ? step->GetData() : std::vector<AssetRef<Template>>();
  if (pictures.empty()) return;
  _timer.Reset();
  _next->Show(pictures.front(), _hintParent);
}

void BlackboardBehaviour::OnPictureMade(Ref<SceneObject> picture) {
  const Ref<SceneObject> before = _shown->Shown();
  if (!picture)
    Log::Error("The menu has no picture of " + Recipe()->ID() + "/" + Recipe()->CurrentStep()->Name(), OwnObject());
  if (!picture || !before) return Uncover();
  picture->SetActive(false);
  const StepVFX& effect = IsPayoff() ? _payoffStepVFX : _newStepVFX;
  if (effect.NewTexture) {
    SetTexture(effect.NewTexture);
    before->SetActive(false);
  }
  if (effect.ParticleSystem) effect.ParticleSystem->Play();
  if (_audioPlayer) _audioPlayer->PlayWithIndex(effect.AudioIndex);
  if (!effect.NewTexture && !effect.ParticleSystem) return Uncover();
  _timer.SetDuration(effect.TextureSwapDelay);
  _timer.Start();
}

// A picture that could not be loaded leaves the one before it.
void BlackboardBehaviour::Uncover() {
  if (_next->Shown()) std::swap(_shown, _next);
  _next->Clear();
  SetTexture(_originalTexture);
  if (const Ref<SceneObject> picture = _shown->Shown()) picture->SetActive(true);
  const auto menu = _seriesHandler.As<BlackboardHintSeriesHandler>();
  if (IsPayoff() && menu) menu->OnPayoffShown();
}

void BlackboardBehaviour::OnTapped() {
  const Ref<IStepSeries> recipe = Recipe();
  if (!recipe) return;
  if (recipe->IsCompleted()) return _tappedComplete();
  recipe->StepIndex() == 0 ? _tappedFirst() : _tappedIncomplete();
}
