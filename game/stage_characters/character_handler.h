#pragma once
// CharacterHandler: what a placed doll does. Data wires to it whatever happens to the doll; it goes into the state that
// belongs to that, and the state plays what is seen.
//
//   "wire": [{ "on": "DollhouseDragAndDroppable.DragStarted", "call": "CharacterHandler.OnDragStarted" }]
//
// It has one of each CharacterRootState that the program knows. It starts before the drag component, which lets the
// doll find its place in the same frame.
#include "assets/asset.h"
#include "game/interaction/limits/holding_character.h"
#include "game/stage_characters/character_root_state.h"
#include "scene/component.h"

class AnchoringSolverCallbackReceiver;
class AnimatorHandler;
class AttachmentAnimation;
class Authoring;
class CharacterAnimatorEvents;
class CharacterHoverReactionData;
class CharacterMenu;
class IAnchor;
class IAttachment;
class ICharacterInstance;
class ParticleSystem;
class ProximityTrigger;
class ProximityZone;
class RigHandler;
class TagAnimatorAsset;

struct CharacterTappedEvent {};  // a game event

class CharacterHandler : public Component, public IHoldingCharacter {
  DESCRIBED;

 public:
  Event<Ref<CharacterHandler>> CharacterStarted;  // it is in its first state

  // The doll as it was built; given before it starts.
  Ref<ICharacterInstance> CharacterInstance() const { return _character; }
  void SetCharacterInstance(Ref<ICharacterInstance> character) { _character = character; }
  Ref<SceneObject> ScaleParent() const { return _scaleParent; }  // of what grows with it

  const Handle<CharacterAnimatorEvents>& AnimatorEvents() const { return _animatorEvents; }
  Ref<AnimatorHandler> Animators() const { return _animatorHandler; }
  Ref<IAttachment> Attachment() const { return _attachment; }
  Ref<AttachmentAnimation> GetAttachmentAnimation() const { return _attachmentAnimation; }
  Ref<RigHandler> GetRigHandler() const;  // none: it has no use for its hands
  Ref<CharacterMenu> GetCharacterMenu() const;
  Ref<ProximityZone> CurrentProximityZone() const;
  const Handle<TagAnimatorAsset>& FoodReactions() const { return _foodReactions; }  // how it likes what
  Ref<ParticleSystem> Crumbs() const { return _crumbs; }                            // fall from its bites
  Ref<ParticleSystem> Hearts() const { return _hearts; }                            // fly when it shows its new clothes
  float MinIdleBreakCooldown() const { return _minIdleBreakCooldown; }
  float MaxIdleBreakCooldown() const { return _maxIdleBreakCooldown; }

  Ref<IAnchor> CurrentAnchor() const { return _currentAnchor; }                // that holds it
  Ref<IAnchor> CurrentPreviewAnchor() const { return _currentPreviewAnchor; }  // that shows it while a finger has it
  bool IsSeated() const;  // or lies, or dances: who only stands on a catwalk is free to turn
  bool IsSitting() const;
  bool IsLying() const;
  Ref<IAnchor> CurrentIndirectAnchor() const { return _currentIndirectAnchor; }  // that holds what it stands on

  // What a thing does to it that is held over it, such as a powder brush; none: nothing hovers there.
  const Handle<CharacterHoverReactionData>& HoverReaction() const { return _hoverReaction; }
  void OnHoverStart(Handle<CharacterHoverReactionData> reaction);  // up to what the doll does, nothing comes of it
  void OnHoverEnd();

  Ref<CharacterRootState> CurrentState() const { return _machine.GetState().As<CharacterRootState>(); }
  std::string StateName() const;
  // Before it has started: the state to begin in. One that no doll has is logged, and it stands idle.
  void ChangeState(const std::string& name);
  bool CanGoToHoldingAnimationState() const;
  std::string HoldingOrIdleState() const;
  std::string ProcessAnchorsForState() const;  // where it belongs as it is placed now

  // For wires.
  void OnClicked();
  void OnDragStarted();
  void OnDropStarted(bool isConfirmed);  // by the solver that puts things down
  void OnDropEnded();
  void OnAttachPreviewStarted();
  void OnAttachPreviewAnchorChanged();
  void OnAttachPreviewEnded();
  void OnAttachedConfirmInteraction(bool isConfirmed);
  void OnAttachedToAnchor(Ref<IAttachment> attachment, Ref<IAnchor> anchor);
  void OnDetachedFromAnchor();
  void OnAttachedToStack(Ref<IAnchor> anchor, Ref<IAttachment> below);
  void OnDetachedFromStack();

 protected:
  void OnStart() override;
  void OnUpdate() override { _machine.Update(); }

 private:
  void Author(Authoring& authoring);
  void Trace(const char* callback) const;
  void ProcessAnimatorTags();
  void InitializeStateMachine();
  void SetStartingState();
  std::string ProcessAnchorForState(const Ref<IAnchor>& anchor) const;
  void BeginPreview();
  void EndPreview();
  void SitIfHighUp();
  void RimWhatItWears();

  Handle<CharacterAnimatorEvents> _animatorEvents;
  Ref<AnimatorHandler> _animatorHandler;
  Ref<IAttachment> _attachment;
  Ref<AttachmentAnimation> _attachmentAnimation;
  Ref<AnchoringSolverCallbackReceiver> _anchoringReceiver;
  Ref<SceneObject> _scaleParent;
  Ref<ProximityTrigger> _proximityTrigger;
  Handle<TagAnimatorAsset> _tagAnimations, _foodReactions;
  Ref<ParticleSystem> _crumbs, _hearts;
  bool _enableCallbackDebugLog = false;
  float _minIdleBreakCooldown = 6, _maxIdleBreakCooldown = 15;  // seconds

  Ref<ICharacterInstance> _character;
  Handle<CharacterHoverReactionData> _hoverReaction;
  Ref<IAnchor> _currentAnchor, _currentPreviewAnchor, _currentIndirectAnchor;
  StateMachine _machine{this};
  std::string _initialState;  // to begin in, or to return to after the next drop
  bool _hasStarted = false;
  bool _isPerched = false;  // it sits at the edge of a table
};
