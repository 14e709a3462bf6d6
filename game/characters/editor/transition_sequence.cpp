/*
 * Changes one doll into another by cutting both at the same moving height, each on the opposite
 * side. SetCurrentCharacter and SetNextCharacter prepare the clip effects, OnSequenceStart
 * switches them on, OnLateUpdate carries the height of _clipTransform to both, and
 * OnSequenceComplete switches them off, which makes the dolls whole again.
 */
#include "game/characters/editor/transition_sequence.h"

#include "animation/animator.h"
#include "authored/authoring.h"
#include "game/characters/editor/clip_effect.h"
#include "object/type.h"
#include "render/renderer.h"

TYPE(TransitionSequence, "Vantor.VIX.CharacterEditor.TransitionSequence") {
  type.Base<Component>();
  type.Field("Animator", &TransitionSequence::_animator);
  type.Field("ClipTransform", &TransitionSequence::_clipTransform);
  type.Field("CurrentFadeMaterial", &TransitionSequence::_currentFadeMaterial);
  type.Field("NextFadeMaterial", &TransitionSequence::_nextFadeMaterial);
  type.Field("RevealUp", &TransitionSequence::_revealUp);
  type.Authoring(&TransitionSequence::Author);
}

void TransitionSequence::Author(Authoring& authoring) { authoring.Default(_animator, GetComponent<::Animator>()); }

void TransitionSequence::OnWake() {
  // Copies, because the effects write height and direction into their fade material: the two dolls
  // need opposite directions even if both fields name one material, and the asset stays as it was.
  if (_currentFadeMaterial) _sourceFadeMaterial = _currentFadeMaterial->Copy();
  if (_nextFadeMaterial) _destinationFadeMaterial = _nextFadeMaterial->Copy();
}

Ref<CharacterEditorClipEffect> TransitionSequence::Cut(Ref<SceneObject> root, bool isInverted,
                                                       const Handle<Material>& fade) {
  if (!root) throw NullArgumentError("root");
  // An effect already on the doll, even an inactive one, is used again with the renderers it has;
  // only a new one is given all that are found.
  Ref<CharacterEditorClipEffect> effect = root->GetBelow<CharacterEditorClipEffect>(Inactive::Include);
  if (!effect) {
    effect = root->AddComponent<CharacterEditorClipEffect>();
    effect->SetRenderers(root->GetAllBelow<Renderer>());
  }
  effect->SetIsInverted(isInverted);
  effect->SetClipHeight(0);
  effect->SetFadeMaterial(fade);
  return effect;
}

void TransitionSequence::SetCurrentCharacter(Ref<SceneObject> root) {
  // With _revealUp the old doll loses what lies below the height and the new one what lies above,
  // so a rising height uncovers the new one from the feet up.
  _source = Cut(root, _revealUp, _sourceFadeMaterial);
}
void TransitionSequence::SetNextCharacter(Ref<SceneObject> root) {
  _destination = Cut(root, !_revealUp, _destinationFadeMaterial);
}

void TransitionSequence::OnSequenceStart() {
  _isPlaying = true;
  if (_animator) {
    _animator->ResetTrigger("Idle");  // of a sequence that was over by itself
    _animator->Advance(0.001f);
  }
  if (_destination) _destination->SetEnabled(true);
  if (_source) _source->SetEnabled(true);
}

void TransitionSequence::OnLateUpdate() {
  if (!_isPlaying || !_clipTransform) return;
  // Read in the late update, so that a height animated in this frame is the one used.
  const float height = _clipTransform->Position().y;
  if (_source) _source->SetClipHeight(height);
  if (_destination) _destination->SetClipHeight(height);
}

void TransitionSequence::OnSequenceComplete() {
  _isPlaying = false;
  if (_destination) _destination->SetEnabled(false);
  if (_source) _source->SetEnabled(false);
}

void TransitionSequence::InterruptSequence() {
  if (_animator) _animator->SetTrigger("Idle");
  // Cleans up at once instead of waiting for the animator to reach its end.
  OnSequenceComplete();
}
