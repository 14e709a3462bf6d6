#pragma once
// TransitionSequence: the object that changes a doll's clothes before everybody's eyes. Its clip moves a marker up
// along two dolls that stand in one place: below it the new one is seen, above it the old one.
#include "assets/asset.h"
#include "scene/component.h"

class Animator;
class Authoring;
class CharacterEditorClipEffect;
class Material;

class TransitionSequence : public Component {
  DESCRIBED;

 public:
  Ref<::Animator> Animator() const { return _animator; }
  Ref<CharacterEditorClipEffect> Source() const { return _source; }
  Ref<CharacterEditorClipEffect> Destination() const { return _destination; }

  void SetCurrentCharacter(Ref<SceneObject> root);
  void SetNextCharacter(Ref<SceneObject> root);
  void OnSequenceStart();     // once its animator knows what to play
  void OnSequenceComplete();  // both dolls are whole
  void InterruptSequence();   // the same, and its animator goes back to rest

 protected:
  void OnWake() override;
  void OnLateUpdate() override;

 private:
  void Author(Authoring& authoring);
  static Ref<CharacterEditorClipEffect> Cut(Ref<SceneObject> root, bool isInverted, const Handle<Material>& fade);

  Ref<::Animator> _animator;
  Ref<SceneObject> _clipTransform;  // the marker
  Handle<Material> _currentFadeMaterial, _nextFadeMaterial;
  bool _revealUp = true;
  Handle<Material> _sourceFadeMaterial, _destinationFadeMaterial;  // copies: each is set to a height
  Ref<CharacterEditorClipEffect> _source, _destination;
  bool _isPlaying = false;
};
