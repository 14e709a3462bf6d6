#pragma once
// AppearanceEditorService: a doll that stands before its wardrobe. It shows the doll at an anchor, puts pieces on it
// and takes them off; the doll answers with a little move, while a band of light changes its clothes.
//
//   AppearanceEditorService editor("Velvetine", *_anchor, _editorData);
//   CoreServices::Set<IAppearanceEditorService>(editor);     // for the wardrobe
//   editor.Apply({crown});
//
// What it wears is what it wears everywhere: its current outfit. Save() writes it. An editor with an outfit of its own
// only shows that. The doll goes with its editor.
#include <memory>

#include "assets/asset_ref.h"
#include "game/characters/character_customization.h"
#include "game/characters/editor/character_scale_map.h"
#include "game/core/time/timer.h"
#include "game/visuals/animators/animator_behaviour.h"
#include "game/visuals/animators/animator_parameter.h"

class CustomizationSet;
class ICharacterHandle;
class ICharacterInstance;
class TagAnimatorAsset;
class Template;
class TransitionSequence;

class IAppearanceEditorService {
 public:
  virtual ~IAppearanceEditorService() = default;
  Event<> AppearanceChanged;
  Event<Ref<CustomizationSet>> AppearanceChangedAndLoaded;  // in a later frame, once all pieces are there
  Event<Ref<ICharacterInstance>> CharacterLoaded;           // placed; empty: it has no body, and will never come
  Event<Ref<IAppearanceEditorService>> TransitionCompleted;

  virtual Ref<ICharacterInstance> Character() const = 0;  // as it is seen
  virtual const std::string& CharacterID() const = 0;
  virtual Ref<CustomizationSet> GetCustomizationSet() const = 0;
  virtual Outfit FallbackSet() const = 0;  // what goes on where a piece comes off
  virtual bool IsCharacterLoading() const = 0;

  // Each does nothing in a frame in which the doll has changed. Without `reloadCharacter` the outfit changes and the
  // doll does not, until its next change.
  virtual void Apply(const Outfit& pieces, bool reloadCharacter = true) = 0;
  virtual void Remove(const Outfit& pieces, bool reloadCharacter = true) = 0;
  virtual void ApplyDefaultOutfit() = 0;  // takes off all but the fallback

  virtual bool IsAllApplied(const Outfit& pieces) const = 0;
  virtual bool IsAnyApplied(const Outfit& pieces) const = 0;
  virtual void Save() = 0;  // if there is something new; the outfit is released
};

class AppearanceEditorData : public Asset {
 public:
  // The object that drives the change, by the doll's id. The first serves all that have none.
  std::vector<std::pair<std::string, AssetRef<Template>>> CharacterTransitions;
  AnimatorParameter DefaultAnimation;                                         // what the doll answers with
  std::vector<std::pair<std::string, AnimatorParameter>> CategoryAnimations;  // by the one category of all pieces
  Handle<ScriptableAnimatorStateEvent> BodyReactionAnimationComplete, VFXReactionAnimationComplete;
  Handle<TagAnimatorAsset> TagAnimations;
  CharacterScaleMap ScaleMap;
};

class AppearanceEditorService : public Object, public IAppearanceEditorService {
 public:
  // A NullReferenceError without the services that build and dress dolls. Without data the doll changes at once.
  AppearanceEditorService(const std::string& characterID, SceneObject& characterAnchor,
                          const AssetRef<AppearanceEditorData>& data, Ref<CustomizationSet> overrideSet = {});
  AppearanceEditorService(const AppearanceEditorService&) = delete;
  ~AppearanceEditorService() override;

  Ref<ICharacterInstance> Character() const override { return _shown; }
  const std::string& CharacterID() const override { return _characterID; }
  Ref<CustomizationSet> GetCustomizationSet() const override;
  Outfit FallbackSet() const override;
  bool IsCharacterLoading() const override { return bool(_building); }
  Pose PlaceAtAnchor() const;  // where its doll stands there, and how large
  void Apply(const Outfit& pieces, bool reloadCharacter = true) override;
  void Remove(const Outfit& pieces, bool reloadCharacter = true) override;
  void ApplyDefaultOutfit() override;
  bool IsAllApplied(const Outfit& pieces) const override;
  bool IsAnyApplied(const Outfit& pieces) const override;
  void Save() override;

  void OnQuit();  // the newest doll stands there from now on, without a change to be seen

 private:
  bool HasChangedNow() const;
  void ChooseReaction(const Outfit& pieces);
  void MarkChanged();

  void Build();
  void OnOutfitLoaded(Ref<CustomizationSet> outfit) { AppearanceChangedAndLoaded(outfit); }
  void OnReady(Ref<ICharacterHandle> build);
  void Place(ICharacterInstance& character);
  void ApplyTagAnimations(ICharacterInstance& character) const;

  void OnDataLoaded();
  void OnTransitionMade(Request<> made);
  void BeginSwap();
  void OnBodyReactionComplete(const AnimatorStateEventArgs& told);
  void OnVfxReactionComplete();
  void CompleteSwap();
  void EndSwap();

  std::string _characterID;
  Ref<SceneObject> _anchor;
  AssetRef<AppearanceEditorData> _data;
  Ref<CustomizationSet> _overrideSet;
  bool _hasOverrideSet;
  AssetRef<CustomizationSetAsset> _fallback;

  // The one that is seen, the one that is about to take its place, and the one after that, which is still being made.
  Ref<ICharacterInstance> _shown, _next;
  Ref<ICharacterHandle> _building;
  bool _hasQuit = false;

  AnimatorParameter _reaction;
  Request<Ref<SceneObject>> _transitionLoad;
  Ref<TransitionSequence> _transition;
  AutoTimer _longestSwap;
  bool _isBodyReactionComplete = false, _isVfxReactionComplete = false;

  bool _isDirty = false;
  int64_t _lastDirtyFrame = -1;
};
