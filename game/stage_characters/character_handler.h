#pragma once
// CharacterHandler: what a placed doll does. Data wires to it whatever happens to the doll; it goes into the state that
// belongs to that, and the state plays what is seen.
//
//   "wire": [{ "on": "DollhouseDragAndDroppable.DragStarted", "call": "CharacterHandler.OnDragStarted" }]
//
// It has one of each CharacterRootState that the program knows. It must start before the drag component, which lets the
// doll find its place in the same frame.
#include "game/core/time/state_machine.h"
#include "game/interaction/limits/holding_character.h"
#include "game/stage_characters/character_root_state.h"
#include "scene/component.h"

class AnchoringSolverCallbackReceiver;
class AnimatorHandler;
class Attachment;
class AttachmentAnimation;
class Authoring;
class CharacterAnimatorEvents;
class DollhouseDragAndDroppable;
class IAnchor;
class IAttachment;
class ICharacterInstance;
class ProximityTrigger;
class ProximityZone;
class RigHandler;
class TagAnimatorAsset;

struct CharacterTappedEvent {};  // a game event

class CharacterHandler : public Component, public IHoldingCharacter {
  DESCRIBED;

 public:
  CharacterHandler();
  ~CharacterHandler() override;

  Event<Ref<CharacterHandler>> CharacterStarted;  // it is in its first state

  // The doll as it was built; set before it starts.
  Ref<ICharacterInstance> CharacterInstance() const { return _character; }
  void SetCharacterInstance(Ref<ICharacterInstance> character) { _character = character; }
  Ref<SceneObject> ScaleParent() const { return _scaleParent; }  // of all that grows with it

  Handle<CharacterAnimatorEvents> AnimatorEvents() const;
  Ref<AnimatorHandler> GetAnimatorHandler() const { return _animatorHandler; }
  Ref<Attachment> GetAttachment() const { return _attachment; }
  Ref<AttachmentAnimation> GetAttachmentAnimation() const { return _attachmentAnimation; }
  Ref<RigHandler> GetRigHandler() const;  // none: it has no use for its hands
  Ref<ProximityZone> CurrentProximityZone() const;
  float MinIdleBreakCooldown() const { return _minIdleBreakCooldown; }
  float MaxIdleBreakCooldown() const { return _maxIdleBreakCooldown; }

  Ref<IAnchor> CurrentAnchor() const { return _currentAnchor; }                // that holds it
  Ref<IAnchor> CurrentPreviewAnchor() const { return _currentPreviewAnchor; }  // that shows it while a finger holds it
  Ref<IAnchor> CurrentIndirectAnchor() const { return _currentIndirectAnchor; }  // that holds what it stands on

  Ref<CharacterRootState> CurrentState() const;
  template <class T>
  Ref<T> GetState() const {
    for (const auto& state : _machine.States())
      if (const Ref<T> wanted = Ref<IState>(state.get()).As<T>()) return wanted;
    return {};
  }
  // Before it has started: the state to begin in.
  void ChangeState(const std::string& name);
  const std::string& InitialState() const { return _initialState; }
  bool CanGoToHoldingAnimationState() const;
  std::string HoldingOrIdleState() const;
  std::string ProcessAnchorsForState() const;  // where it belongs as it stands now

  // Called by wires.
  void OnClicked();
  void OnDragStarted();
  void OnDropStarted();
  void OnDropEnded();
  void OnAttachPreviewStarted();
  void OnAttachPreviewAnchorChanged();
  void OnAttachPreviewEnded();
  void OnAttachedConfirmInteraction(bool isConfirmed);
  void OnAttachedToAnchor(Ref<IAttachment> attachment, Ref<IAnchor> anchor);
  void OnDetachedFromAnchor();
  void OnAttachedToStack(Ref<IAnchor> anchor);
  void OnDetachedFromStack();

 protected:
  void OnStart() override;
  void OnUpdate() override;
  void OnDestroyed() override;

 private:
  void Author(Authoring& authoring);
  void Trace(const char* callback) const;
  void InitializeStateMachine();
  void SetStartingState();
  std::string ProcessAnchorForState(const Ref<IAnchor>& anchor) const;
  void BeginPreview();
  void EndPreview();

  Handle<CharacterAnimatorEvents> _animatorEvents;
  Ref<AnimatorHandler> _animatorHandler;
  Ref<Attachment> _attachment;
  Ref<AttachmentAnimation> _attachmentAnimation;
  Ref<AnchoringSolverCallbackReceiver> _anchoringReceiver;
  Ref<SceneObject> _scaleParent;
  Ref<ProximityTrigger> _proximityTrigger;
  Handle<TagAnimatorAsset> _tagAnimations;
  bool _enableCallbackDebugLog = false;
  float _minIdleBreakCooldown = 6, _maxIdleBreakCooldown = 15;  // seconds

  Ref<ICharacterInstance> _character;
  Ref<IAnchor> _currentAnchor, _currentPreviewAnchor, _currentIndirectAnchor;
  StateMachine _machine{this};
  std::string _initialState;
  bool _hasStarted = false;
};
