#include "game/characters/editor/appearance_editor.h"

#include <algorithm>
#include <set>

#include "animation/animator.h"
#include "assets/template.h"
#include "game/characters/character_customization_service.h"
#include "game/characters/character_instance.h"
#include "game/characters/characters_service.h"
#include "game/characters/customization_set.h"
#include "game/characters/editor/character_editor_service.h"
#include "game/characters/editor/transition_sequence.h"
#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/tagged/tag_animator_asset.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"
#include "render/renderer.h"

TYPE(CharacterScaleMap, "Vantor.VIX.CharacterEditor.CharacterScaleMap") {
  type.Field("LocalPositions", &CharacterScaleMap::_positions);
  type.Field("LocalScales", &CharacterScaleMap::_scales);
}
TYPE(AppearanceEditorData, "Vantor.VIX.CharacterEditor.AppearanceEditorData") {
  type.Base<Asset>();
  type.Field("CharacterTransitions", &AppearanceEditorData::CharacterTransitions);
  type.Field("DefaultAnimation", &AppearanceEditorData::DefaultAnimation);
  type.Field("CategoryAnimations", &AppearanceEditorData::CategoryAnimations);
  type.Field("BodyReactionAnimationComplete", &AppearanceEditorData::BodyReactionAnimationComplete);
  type.Field("VFXReactionAnimationComplete", &AppearanceEditorData::VFXReactionAnimationComplete);
  type.Field("TagAnimations", &AppearanceEditorData::TagAnimations);
  type.Field("ScaleMap", &AppearanceEditorData::ScaleMap);
}

namespace {
constexpr float LongestSwap = 1.5f;  // seconds; a move that never comes must not leave two dolls in one place

std::set<std::string> Ids(const Outfit& pieces) {
  std::set<std::string> ids;
  for (const Handle<CharacterCustomizationAsset>& piece : pieces)
    if (piece) ids.insert(piece->ID);
  return ids;
}

template <class Entries>
auto* FindByKey(Entries& entries, const std::string& key) {
  const auto found = std::ranges::find(entries, key, [](const auto& entry) { return entry.first; });
  return found == entries.end() ? nullptr : &found->second;
}

// The light passes over two dolls as over one: in the same pose, and without the shadow of what goes.
void StandAlike(const ICharacterInstance& next, const ICharacterInstance& shown) {
  const Ref<Animator> from = shown.GetAnimator(), to = next.GetAnimator();
  if (from && to) {
    const StateInfo coming = from->NextState(0), state = coming ? coming : from->CurrentState(0);
    if (state) to->Play(state.Path, 0, float(state.Time));
    to->Advance(0);
  }
  for (const Ref<Renderer>& renderer : shown.Renderers())
    if (renderer) renderer->CastsShadows = false;
}

template <class T>
void Dispose(Ref<T>& doll) {
  const auto characters = CoreServices::Get<ICharactersService>();
  if (doll && characters) characters->DisposeCharacter(doll);
  doll = nullptr;
}
}  // namespace

AppearanceEditorService::AppearanceEditorService(const std::string& characterID, SceneObject& characterAnchor,
                                                 const AssetRef<AppearanceEditorData>& data,
                                                 Ref<CustomizationSet> overrideSet)
    : _characterID(characterID),
      _anchor(characterAnchor),
      _data(data.Text()),  // a holder of its own
      _overrideSet(overrideSet),
      _hasOverrideSet(overrideSet),
      _longestSwap(this, LongestSwap) {
  if (!CoreServices::Get<ICharactersService>())
    throw NullReferenceError("AppearanceEditorService can't find ICharacterService");
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  if (!outfits) throw NullReferenceError("AppearanceEditorService can't find ICharacterCustomizationService");

  if (!_hasOverrideSet) {
    _fallback = AssetRef<CustomizationSetAsset>(outfits->GetFallbackCustomizationSetGuid(characterID));
    _fallback.Load();
  }
  _longestSwap.Completed.Add(this, [this] {
    _isBodyReactionComplete = _isVfxReactionComplete = true;
    CompleteSwap();
  });
  if (const auto load = _data.Load(); load.IsValid())
    load.Completed().Add(this, &AppearanceEditorService::OnDataLoaded);
  Build();
}

AppearanceEditorService::~AppearanceEditorService() {
  Dispose(_building), Dispose(_next), Dispose(_shown);
  // From one screen to the next the doll may have its next editor already, which works on the same outfit.
  const auto next = CoreServices::Get<IAppearanceEditorService>();
  const bool isTakenOver = next && next.Get() != this && next->CharacterID() == _characterID;
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  if (!_hasOverrideSet && !isTakenOver && outfits) outfits->ReleaseCurrentCustomizationSet(_characterID);
  _fallback.Release(), _data.Release(), _transitionLoad.Release();
  if (_transition) DestroyLater(_transition->OwnObject());
}

// ---- The outfit ----

Ref<CustomizationSet> AppearanceEditorService::GetCustomizationSet() const {
  if (_hasOverrideSet) return _overrideSet;
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  return outfits ? outfits->GetCurrentCustomizationSet(_characterID) : Ref<CustomizationSet>();
}

Outfit AppearanceEditorService::FallbackSet() const {
  const Handle<CustomizationSetAsset> fallback = _fallback.Loaded();
  return fallback ? fallback->Customizations : Outfit();
}

bool AppearanceEditorService::HasChangedNow() const { return _lastDirtyFrame >= Time::Frame(); }

void AppearanceEditorService::Apply(const Outfit& pieces, bool reloadCharacter) {
  const Ref<CustomizationSet> outfit = GetCustomizationSet();
  if (HasChangedNow() || !outfit) return;
  const std::set<std::string> worn = Ids(outfit->Customizations());
  for (const Handle<CharacterCustomizationAsset>& piece : pieces)
    if (piece && !worn.contains(piece->ID)) outfit->Add(piece, FallbackSet());
  if (!reloadCharacter) return;
  ChooseReaction(pieces);
  MarkChanged();
}

void AppearanceEditorService::Remove(const Outfit& pieces, bool reloadCharacter) {
  const Ref<CustomizationSet> outfit = GetCustomizationSet();
  if (HasChangedNow() || !outfit) return;
  const Outfit fallback = FallbackSet();
  const std::set<std::string> staying = Ids(fallback);
  for (const std::string& id : Ids(pieces))
    if (!staying.contains(id)) outfit->Remove(id, fallback);
  if (!reloadCharacter) return;
  ChooseReaction(outfit->Customizations());
  MarkChanged();
}

void AppearanceEditorService::ApplyDefaultOutfit() {
  const Ref<CustomizationSet> outfit = GetCustomizationSet();
  if (!outfit) return;
  outfit->RemoveAll(FallbackSet());
  ChooseReaction(FallbackSet());
  MarkChanged();
}

bool AppearanceEditorService::IsAllApplied(const Outfit& pieces) const {
  const Ref<CustomizationSet> outfit = GetCustomizationSet();
  return outfit && std::ranges::includes(Ids(outfit->Customizations()), Ids(pieces));
}

bool AppearanceEditorService::IsAnyApplied(const Outfit& pieces) const {
  const Ref<CustomizationSet> outfit = GetCustomizationSet();
  if (!outfit) return false;
  const std::set<std::string> worn = Ids(outfit->Customizations());
  return std::ranges::any_of(pieces, [&](const auto& piece) { return piece && worn.contains(piece->ID); });
}

void AppearanceEditorService::Save() {
  if (!std::exchange(_isDirty, false)) return;
  if (const auto outfits = CoreServices::Get<ICharacterCustomizationService>())
    outfits->SaveAndReleaseCurrentCustomizationSet(_characterID);
}

// One move for all only if all belong to the same category.
void AppearanceEditorService::ChooseReaction(const Outfit& pieces) {
  const Handle<AppearanceEditorData> data = _data.Loaded();
  _reaction = data ? data->DefaultAnimation : AnimatorParameter();
  std::set<std::string> categories;
  for (const Handle<CharacterCustomizationAsset>& piece : pieces)
    if (piece) categories.insert(piece->Category.begin(), piece->Category.end());
  categories.erase("");
  if (!data || categories.size() != 1) return;
  if (const AnimatorParameter* reaction = FindByKey(data->CategoryAnimations, *categories.begin()))
    _reaction = *reaction;
}

void AppearanceEditorService::MarkChanged() {
  _isDirty = true;
  if (const auto editor = CoreServices::Get<ICharacterEditorService>()) {
    editor->SetHasChanges(true);
    editor->SetLastReactionTrigger(_reaction);
  }
  AppearanceChanged();
  _lastDirtyFrame = Time::Frame();
  Build();
}

// ---- The doll ----

// The doll that is seen stays until the next one is there, however fast its clothes change.
void AppearanceEditorService::Build() {
  EndSwap();
  Dispose(_building);
  const auto characters = CoreServices::Get<ICharactersService>();
  if (!characters) return;
  OutfitSource outfit{.Set = GetCustomizationSet()};
  if (outfit.Set && !_hasOverrideSet) outfit.Set->Loaded.Add(this, &AppearanceEditorService::OnOutfitLoaded);
  const auto outfits = CoreServices::Get<ICharacterCustomizationService>();
  if (!outfit.Set && outfits) outfit.Address = outfits->GetCurrentOutfit(_characterID);  // there is no file yet
  _building = characters->BuildCharacter(_characterID, outfit);
  _building->CharacterReady.Add(this, &AppearanceEditorService::OnReady);
}

void AppearanceEditorService::OnReady(Ref<ICharacterHandle> build) {
  if (build != _building) return;
  _next = build->CharacterInstance();
  _building = nullptr;
  if (_next) Place(*_next);
  const Ref<AppearanceEditorService> self(*this);  // a screen that waited for it may be over
  CharacterLoaded(_next);
  if (self) BeginSwap();
}

Pose AppearanceEditorService::PlaceAtAnchor() const {
  const Handle<AppearanceEditorData> data = _data.Loaded();
  if (!data) return {};
  return {.Position = data->ScaleMap.TryGetLocalPosition(_characterID).value_or(Vec3()),
          .Rotation = {},
          .Scale = data->ScaleMap.TryGetLocalScale(_characterID).value_or(Vec3(1))};
}

void AppearanceEditorService::Place(ICharacterInstance& character) {
  SceneObject& root = *character.Root();
  root.SetParent(_anchor, Keep::Local);
  const Pose place = PlaceAtAnchor();
  root.SetLocalPosition(place.Position);
  root.SetLocalScale(place.Scale);
  root.SetActive(true);
  ChangeLayersRecursively(root, HouseLayers::OverlayPlusOne);
  ApplyTagAnimations(character);
}

void AppearanceEditorService::ApplyTagAnimations(ICharacterInstance& character) const {
  const Handle<AppearanceEditorData> data = _data.Loaded();
  const Ref<Animator> body = character.GetAnimator();
  if (!data || !data->TagAnimations || !body) return;
  AnimatorHandler& animators = character.Root()->AddComponent<AnimatorHandler>();
  animators.AddAnimator(*body);
  for (const Ref<Animator>& animator : character.SubAnimators())
    if (animator) animators.AddAnimator(*animator);
  for (const Ref<Renderer>& renderer : character.Renderers())
    if (const auto tags = renderer ? renderer->GetComponent<SceneObjectTags>() : nullptr)
      TagAnimations::ProcessTags(animators, tags->Tags(), *data->TagAnimations);
  body->Advance(0.1f);
}

// ---- The change ----

void AppearanceEditorService::OnDataLoaded() {
  const Handle<AppearanceEditorData> data = _data.Loaded();
  if (!data) return Log::Error("Dolls get dressed without a move: " + ErrorText(_data.Held().Error()));
  if (_shown) ApplyTagAnimations(*_shown);
  if (data->CharacterTransitions.empty()) return;
  const AssetRef<Template>* own = FindByKey(data->CharacterTransitions, _characterID);
  _transitionLoad = (own ? *own : data->CharacterTransitions.front().second).Instantiate({.Parent = _anchor});
  if (_transitionLoad.IsValid()) _transitionLoad.Completed().Add(this, &AppearanceEditorService::OnTransitionMade);
}

void AppearanceEditorService::OnTransitionMade(Request<> made) {
  if (made.Error()) return Log::Error("Clothes change at once: " + ErrorText(made.Error()));
  if (const Ref<SceneObject> object = made.As<Ref<SceneObject>>().Result())
    _transition = object->GetBelow<TransitionSequence>();
}

void AppearanceEditorService::BeginSwap() {
  const Handle<AppearanceEditorData> data = _data.Loaded();
  if (!_next || !_shown || !_transition || !data || _reaction == NameHash() || _hasQuit) return EndSwap();
  StandAlike(*_next, *_shown);
  _transition->SetCurrentCharacter(_shown->Root());
  _transition->SetNextCharacter(_next->Root());
  for (const Ref<ICharacterInstance>& doll : {_shown, _next})
    if (const auto animators = doll->Root()->GetComponent<AnimatorHandler>()) animators->SetTrigger(_reaction);
  if (_transition->Animator()) _transition->Animator()->SetTrigger(_reaction);
  _transition->OnSequenceStart();

  _isBodyReactionComplete = !data->BodyReactionAnimationComplete;
  _isVfxReactionComplete = !data->VFXReactionAnimationComplete;
  if (!_isBodyReactionComplete)
    data->BodyReactionAnimationComplete->Invoked.Add(this, &AppearanceEditorService::OnBodyReactionComplete);
  if (!_isVfxReactionComplete)
    data->VFXReactionAnimationComplete->Invoked.Add(this, &AppearanceEditorService::OnVfxReactionComplete);
  _longestSwap.Start();
  CompleteSwap();
}

void AppearanceEditorService::OnBodyReactionComplete(const AnimatorStateEventArgs& told) {
  if (!_next || told.Animator != _next->GetAnimator()) return;
  _isBodyReactionComplete = true;
  CompleteSwap();
}

void AppearanceEditorService::OnVfxReactionComplete() {
  _isVfxReactionComplete = true;
  CompleteSwap();
}

void AppearanceEditorService::CompleteSwap() {
  if (!_isBodyReactionComplete || !_isVfxReactionComplete) return;
  EndSwap();
  TransitionCompleted(*this);
}

// However it ends, and also if none has begun: the newest doll that is there is the one that is seen.
void AppearanceEditorService::EndSwap() {
  _longestSwap.Stop();
  if (const Handle<AppearanceEditorData> data = _data.Loaded())
    for (const auto& told : {data->BodyReactionAnimationComplete, data->VFXReactionAnimationComplete})
      if (told) told->Invoked.RemoveAll(this);
  if (!_next) return;
  if (_transition) _transition->InterruptSequence();
  Dispose(_shown);
  _shown = std::exchange(_next, nullptr);
}

void AppearanceEditorService::OnQuit() {
  _hasQuit = true;
  EndSwap();
}
