// The cauldron: two magical ingredients fall in, the brew takes the colour to come, whirls, and a potion rises out of
// it. What lies in it decides whether it brews, not how often something came: so two that are found there when the room
// opens become a potion too, at once.
//
//   "StateToggle": {}, "CauldronState": { "Name": "Waits" }, "CauldronMagicReactionState": { "Name": "Brews", ... }
//   "wire": [{ "on": "SegmentedAnchor.AttachmentAdded", "call": "CauldronMagicReactionState.BrewIfFull" }]
#include <algorithm>
#include <array>

#include "animation/tween.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/potions/potion_alchemy.h"
#include "game/alchemy/potions/potion_data.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/audio_video/voiceovers/voiceover_maps.h"
#include "game/audio_video/voiceovers/voiceover_player.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/drag_targets.h"
#include "game/scene/composites/state_toggle.h"
#include "game/scene/contexts/stage_contexts.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/proxies/proxy_asset_sync.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "game/scene/triggers/reactable_events.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/renderer.h"

namespace {
constexpr size_t IngredientsOfPotion = 2;

// By which the cook book knows what lies in there.
std::vector<Tag> MagicalTagsOf(const IAnchor& cauldron) {
  std::vector<Tag> tags;
  for (const Ref<IAttachment>& thing : cauldron.Attachments()) {
    const Ref<IIngredient> ingredient = IngredientOf(*thing);
    if (const auto data = ingredient ? ingredient->GetData<PotionIngredientData>() : nullptr)
      tags.push_back(data->MagicalIngredientTag());
  }
  return tags;
}
}  // namespace

// One of the states of the cauldron, and what is said of it at a tap.
class CauldronState : public ToggleState {
  DESCRIBED;

 public:
  void SpeakAtTap() const {
    if (_voiceoverPlayer) _voiceoverPlayer->Play();
  }

 private:
  Ref<VoiceoverPlayer> _voiceoverPlayer;  // may be none
};

class CauldronController : public Component {
  DESCRIBED;

 public:
  void OnIngredientAdded() {
    if (!_didStart) return;
    Refresh(LiquidColorLerpTime, true);
    if (_splash) _splash->Play();
  }
  void OnCauldronTapped() const {
    const auto state = _stateToggle ? _stateToggle->CurrentState().As<CauldronState>() : nullptr;
    if (state) state->SpeakAtTap();
  }
  void RefreshLiquidColor(bool refreshEffects) {
    if (_didStart) Refresh(LiquidColorLerpTime, refreshEffects);
  }

 protected:
  void OnStart() override {
    if (_liquidRenderer && !_liquidRenderer->Materials().empty()) {
      _defaultLiquidColor = _color = _liquidRenderer->OwnMaterials()[0]->Get<Color>("_Color");
    }
    _didStart = true;
    Refresh(0, true);
  }
  void OnDestroyed() override { _recolor.Stop(); }

 private:
  static constexpr float LiquidColorLerpTime = 0.25f;  // seconds

  // Of the potion to come, or of the only ingredient.
  Ref<PotionIngredientData> ColoringData() const {
    const std::vector<Ref<IAttachment>> held =
        _segmentedAnchor ? _segmentedAnchor->Attachments() : std::vector<Ref<IAttachment>>();
    Ref<IIngredient> ingredient;
    if (held.size() == 1) ingredient = IngredientOf(*held.front());
    if (held.size() == IngredientsOfPotion)
      ingredient = PotionAlchemyUtilities::TryGetOutputIngredient(MagicalTagsOf(*_segmentedAnchor));
    return ingredient ? ingredient->GetData<PotionIngredientData>() : nullptr;
  }

  void Refresh(float seconds, bool refreshEffects) {
    const Ref<PotionIngredientData> data = ColoringData();
    const Color color = data ? data->Color().At(0, 0) : _defaultLiquidColor;
    _recolor.Stop();
    seconds > 0 ? void(_recolor = Tweens::Value(_color, color, seconds, {this, &CauldronController::SetColor}))
                : SetColor(color);
    if (!refreshEffects) return;
    for (const Ref<ParticleSystem>& effect : _recolorVFX)
      if (effect)
        PotionAlchemyUtilities::TintParticleSystem(
            *effect, data ? data->GetGradient(effect->OwnObject().Name()) : ParticleColor::Of(_defaultLiquidColor));
  }
  void SetColor(Color color) {
    _color = color;
    const auto paint = [](const Ref<Renderer>& part, Color own) {
      if (part && !part->Materials().empty()) part->OwnMaterials()[0]->Set("_Color", own);
    };
    paint(_liquidRenderer, color);
    paint(_foamRenderer, Mix(color, {1, 1, 1, 1}, 0.4f));
  }

  Ref<StateToggle> _stateToggle;
  Ref<Anchor> _segmentedAnchor;
  Ref<Renderer> _liquidRenderer, _foamRenderer;  // the foam is a little lighter
  Ref<ParticleSystem> _splash;                   // when something falls in
  std::vector<Ref<ParticleSystem>> _recolorVFX;
  Color _defaultLiquidColor, _color;
  Tween _recolor;
  bool _didStart = false;
};

// It brews, and goes on to the next state by itself, whatever comes of it.
class CauldronMagicReactionState : public CauldronState {
  DESCRIBED;

 public:
  void BrewIfFull() {
    if (!_isRoomOpen || !_stateToggle || _stateToggle->CurrentState() == this) return;
    if (_segmentedAnchor->Attachments().size() == IngredientsOfPotion) _stateToggle->SetState(Name());
  }
  void Enter() override {
    CauldronState::Enter();
    if (_isRoomOpen) Brew();
  }

 protected:
  void OnStart() override { StartRoutine(TakeUp()); }

 private:
  // Left while it brewed, it begins again with what is in it, as soon as everything is there. Seen again after a swipe
  // through the house, it wakes before that.
  Routine TakeUp() {
    RoutineWait opened = Until([this] {
      return !IsRoomLoading() && std::ranges::all_of(_segmentedAnchor->Attachments(), [](const Ref<IAttachment>& held) {
        return !held->Root() || held->Root()->IsActive();
      });
    });
    co_await opened;
    _isRoomOpen = true;
    if (_stateToggle->CurrentState() == this) _stateToggle->ToggleNextState();
    BrewIfFull();
  }

  void Brew() {
    _segmentedAnchor->SetEnabled(false);  // a third one would drive out the first
    std::vector<Ref<CombinableBehaviour>> things;
    for (const Ref<IAttachment>& held : _segmentedAnchor->Attachments())
      if (held->Root()) things.push_back(held->Root()->GetComponent<CombinableBehaviour>());
    if (things.size() != IngredientsOfPotion)
      return Fail("[Cauldron] Cannot spawn potion! Wrong attachment count or null attachment.");
    const auto alchemy = CoreServices::Get<IAlchemyService>();
    const auto kitchen = CoreServices::Get<AlchemyCombinationService>();
    const Combination* recipe =
        alchemy && kitchen ? alchemy->TryGetCombination(MagicalTagsOf(*_segmentedAnchor)) : nullptr;
    if (!recipe || !recipe->Output || recipe->Output->empty())
      return Fail("[Cauldron] Cannot spawn potion! Invalid alchemy combination.");
    const AssetRef<Template> potion = alchemy->TryGetAssetReference(recipe->Output->front());
    auto operation = std::make_unique<CombinationOperation>(*recipe, things, std::vector{potion});
    operation->Position = _segmentedAnchor->Root()->Position();
    operation->Rotation = _potionAnchor->Root()->Rotation();
    if (IsWatched()) {
      operation->Intro = _intro;
      _spawnPotionTrigger();
    }
    operation->Completed.Add(this, &CauldronMagicReactionState::OnBrewed);
    kitchen->HandleOperation(std::move(operation));
  }

  // A finger has let go the last one just now; else all was found like that.
  bool IsWatched() const {
    const auto thing = _segmentedAnchor->Attachments().back()->Root()->GetComponent<DollhouseDragAndDroppable>();
    return thing && thing->IsMovedByFinger();
  }

  void OnBrewed(Ref<CombinationOperation> ended) {
    const auto potion = ended->Dish ? ended->Dish->GetComponent<IAttachment>() : nullptr;
    if (!potion && IsRoomClosing()) return;  // it begins again next time
    if (!potion) return GiveBack();          // the log knows why
    HandOut(*potion);
    GoOn();
  }

  bool IsRoomClosing() const {
    const Ref<ObjectProxy> proxy = PlaceholderOf(OwnObject());
    return proxy && (proxy->IsDestroyed() || proxy->IsUnloading());
  }

  void HandOut(IAttachment& potion) {
    std::vector<Ref<SceneObject>> older;
    for (const Ref<IAttachment>& held : _potionAnchor->Attachments()) {
      older.push_back(held->Root());
      TakeOffThing(*held);
    }
    DropThings(older, true);
    _potionAnchor->SetEnabled(true);
    _potionAnchor->AddAttachment(potion);
    _potionAnchor->SetEnabled(false);  // it takes nothing from a finger
    _potionShown();
    if (_reactionEvent) _reactionEvent->SendEvent(_potionAnchor->Root()->Position(), {});
  }

  void Fail(const char* reason) {
    Log::Error(reason, this);
    GiveBack();
  }

  // What went in lies beside it, free again.
  void GiveBack() {
    std::vector<Ref<SceneObject>> ingredients;
    for (const Ref<IAttachment>& held : _segmentedAnchor->Attachments()) {
      ingredients.push_back(held->Root());
      TakeOffThing(*held);
    }
    DropThings(ingredients, true);
    GoOn();
  }

  void GoOn() {
    _segmentedAnchor->SetEnabled(true);
    _stateToggle->ToggleNextState();
  }

  Ref<Anchor> _segmentedAnchor, _potionAnchor;
  Ref<StateToggle> _stateToggle;
  Handle<CombinationSequenceAsset> _intro;  // as long as the brew whirls
  Event<> _spawnPotionTrigger, _potionShown;
  Handle<ScriptableReactableEvent> _reactionEvent;
  bool _isRoomOpen = false;
};

// What is said of things that are let go over it.
class CauldronVoiceovers : public Component {
  DESCRIBED;

 public:
  CauldronVoiceovers() {
    _firstIngredientTriggerSetup.PlayEveryTrigger = false;
    _firstIngredientTriggerSetup.PlayOnceEveryXTimes = 2;
    _firstIngredientTriggerSetup.TriggerCooldown = 60;
  }

  void PlayFirstIngredientVO() const {
    const std::vector<Ref<IAttachment>> held =
        _didStart ? _ingredientAnchor->Attachments() : std::vector<Ref<IAttachment>>();
    const Ref<IIngredient> ingredient = held.size() == 1 ? IngredientOf(*held.front()) : nullptr;
    const Handle<VoiceoverResource> line =
        ingredient && _firstIngredientVOs ? _firstIngredientVOs->Find(Tag(ingredient->ID())) : nullptr;
    if (line) VoiceoverPlayer::Play(_firstIngredientTriggerSetup, line);
  }

 protected:
  void OnStart() override { _didStart = true; }
  void OnEnabled() override {
    GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &CauldronVoiceovers::OnLetGo);
  }
  void OnDisabled() override {
    GameEventDispatcher::RemoveEventHandler<DragAndDropGameEvent>(this, &CauldronVoiceovers::OnLetGo);
  }

 private:
  // The finger's own drop event meets the thing that it holds, and never comes here.
  void OnLetGo(const DragAndDropGameEvent& event) {
    const auto held = event.SceneObjectDragged->GetComponent<DollhouseDragAndDroppable>();
    const auto thing = event.SceneObjectDragged->GetComponent<IAttachment>();
    if (event.Status != DragAndDropStatus::DragEnd || event.SimulatedStartTouch || !event.PointerEventData || !held ||
        !thing)
      return;
    std::array<RayHit, 15> hits;
    const RayHit below =
        GetTargetHit(*event.PointerEventData, {held->Rigidbody(), held->Shape(), HouseLayers::Touchable}, hits);
    if (!below || below.Hit->GetAbove<CauldronVoiceovers>() != this || Takes(*thing)) return;
    _refused();
    if (!HasTag(*event.SceneObjectDragged, CharacterTags::Character) && _invalidVoiceoverPlayer)
      _invalidVoiceoverPlayer->Play();
  }
  bool Takes(IAttachment& thing) const {
    const IAttachingHandler* handler = _ingredientAnchor ? _ingredientAnchor->AttachingHandler() : nullptr;
    return !handler || handler->CanAttach(*_ingredientAnchor, thing);
  }

  Event<> _refused;  // it blubbers
  Ref<Anchor> _ingredientAnchor;
  Ref<VoiceoverPlayer> _invalidVoiceoverPlayer;
  Handle<TagVoiceoverMapAsset> _firstIngredientVOs;
  VoiceoverPlayer::TriggerSetup _firstIngredientTriggerSetup;
  bool _didStart = false;
};

TYPE(CauldronVoiceovers, "Vantor.VIX.Content.CauldronVelvetine.CauldronVoiceovers") {
  type.Base<Component>();
  type.Field("IngredientAnchor", &CauldronVoiceovers::_ingredientAnchor);
  type.Field("InvalidVoiceoverPlayer", &CauldronVoiceovers::_invalidVoiceoverPlayer);
  type.Field("FirstIngredientVOs", &CauldronVoiceovers::_firstIngredientVOs);
  type.Field("FirstIngredientTriggerSetup", &CauldronVoiceovers::_firstIngredientTriggerSetup);
  type.Event("Refused", &CauldronVoiceovers::_refused);
  type.Method("PlayFirstIngredientVO", &CauldronVoiceovers::PlayFirstIngredientVO);
}
TYPE(CauldronState, "Vantor.VIX.Content.CauldronVelvetine.CauldronState") {
  type.Base<ToggleState>();
  type.Field("VoiceoverPlayer", &CauldronState::_voiceoverPlayer);
}
TYPE(CauldronController, "Vantor.VIX.Content.CauldronVelvetine.CauldronController") {
  type.Base<Component>();
  type.Field("StateToggle", &CauldronController::_stateToggle);
  type.Field("SegmentedAnchor", &CauldronController::_segmentedAnchor);
  type.Field("LiquidRenderer", &CauldronController::_liquidRenderer);
  type.Field("FoamRenderer", &CauldronController::_foamRenderer);
  type.Field("Splash", &CauldronController::_splash);
  type.Field("RecolorVFX", &CauldronController::_recolorVFX);
  type.Method("OnCauldronTapped", &CauldronController::OnCauldronTapped);
  type.Method("OnIngredientAdded", &CauldronController::OnIngredientAdded);
  type.Method("RefreshLiquidColor", &CauldronController::RefreshLiquidColor);
}
TYPE(CauldronMagicReactionState, "Vantor.VIX.Content.CauldronVelvetine.CauldronMagicReactionState") {
  type.Base<CauldronState>();
  type.Field("SegmentedAnchor", &CauldronMagicReactionState::_segmentedAnchor);
  type.Field("PotionAnchor", &CauldronMagicReactionState::_potionAnchor);
  type.Field("StateToggle", &CauldronMagicReactionState::_stateToggle);
  type.Field("Intro", &CauldronMagicReactionState::_intro);
  type.Field("ReactionEvent", &CauldronMagicReactionState::_reactionEvent);
  type.Event("SpawnPotionTrigger", &CauldronMagicReactionState::_spawnPotionTrigger);
  type.Event("PotionShown", &CauldronMagicReactionState::_potionShown);
  type.Method("BrewIfFull", &CauldronMagicReactionState::BrewIfFull);
}
