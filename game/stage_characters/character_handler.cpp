#include "game/stage_characters/character_handler.h"

#include "authored/authoring.h"
#include "game/characters/character_instance.h"
#include "game/core/house_layers.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/attachments/attachment_animation.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/proximity/proximity_zone.h"
#include "game/interaction/solvers/solver_callback_receiver.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/tags/prop_tags.h"
#include "game/stage_characters/character_animator_events.h"
#include "game/stage_characters/character_hover_reaction_data.h"
#include "game/stage_characters/character_menu.h"
#include "game/stage_characters/rig_handler.h"
#include "game/visuals/animators/animator_handler.h"
#include "game/visuals/outlines/outline_effect.h"
#include "game/visuals/outlines/visual_handler.h"
#include "game/visuals/tagged/tag_animator_asset.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/physics.h"
#include "render/particles/particles.h"

TYPE(CharacterAnimatorEvents, "Vantor.VIX.Characters.Controller.CharacterAnimatorEvents") {
  type.Base<Asset>();
  type.Field("AnimatedToIdleHolding", &CharacterAnimatorEvents::AnimatedToIdleHolding);
  type.Field("ClothingDesignerPayoffComplete", &CharacterAnimatorEvents::ClothingDesignerPayoffComplete);
  type.Field("ClothingReactionComplete", &CharacterAnimatorEvents::ClothingReactionComplete);
  type.Field("ConsumableReachMouth", &CharacterAnimatorEvents::ConsumableReachMouth);
  type.Field("DropStartComplete", &CharacterAnimatorEvents::DropStartComplete);
  type.Field("EatingComplete", &CharacterAnimatorEvents::EatingComplete);
  type.Field("EatingReactionComplete", &CharacterAnimatorEvents::EatingReactionComplete);
  type.Field("GreetingComplete", &CharacterAnimatorEvents::GreetingComplete);
  type.Field("ListenReactionStarted", &CharacterAnimatorEvents::ListenReactionStarted);
  type.Field("OneShotComplete", &CharacterAnimatorEvents::OneShotComplete);
  type.Field("ReactionComplete", &CharacterAnimatorEvents::ReactionComplete);
  type.Field("SoloIdleBreakComplete", &CharacterAnimatorEvents::SoloIdleBreakComplete);
  type.Field("PostHoverReactionComplete", &CharacterAnimatorEvents::PostHoverReactionComplete);
  type.Field("StartRightHandIK", &CharacterAnimatorEvents::StartRightHandIK);
  type.Field("StopRightHandIK", &CharacterAnimatorEvents::StopRightHandIK);
  type.Field("TalkingComplete", &CharacterAnimatorEvents::TalkingComplete);
  type.Field("TopicReactionComplete", &CharacterAnimatorEvents::TopicReactionComplete);
  type.Field("VeganSwap", &CharacterAnimatorEvents::VeganSwap);
  type.Field("VeganComplete", &CharacterAnimatorEvents::VeganComplete);
}
TYPE(CharacterHandler, "Vantor.VIX.Characters.Controller.CharacterHandler") {
  type.Base<Component>();
  type.Field("AnimatorEvents", &CharacterHandler::_animatorEvents);
  type.Field("AnimatorHandler", &CharacterHandler::_animatorHandler);
  type.Field("Attachment", &CharacterHandler::_attachment);
  type.Field("AttachmentAnimation", &CharacterHandler::_attachmentAnimation);
  type.Field("AnchoringReceiver", &CharacterHandler::_anchoringReceiver);
  type.Field("ScaleParent", &CharacterHandler::_scaleParent);
  type.Field("ProximityTrigger", &CharacterHandler::_proximityTrigger);
  type.Field("TagAnimations", &CharacterHandler::_tagAnimations);
  type.Field("FoodReactions", &CharacterHandler::_foodReactions);
  type.Field("Crumbs", &CharacterHandler::_crumbs);
  type.Field("Hearts", &CharacterHandler::_hearts);
  type.Field("EnableCallbackDebugLog", &CharacterHandler::_enableCallbackDebugLog);
  type.Field("MinIdleBreakCooldown", &CharacterHandler::_minIdleBreakCooldown).NonNegative();
  type.Field("MaxIdleBreakCooldown", &CharacterHandler::_maxIdleBreakCooldown).NonNegative();
  type.Field("State", &CharacterHandler::StateName, &CharacterHandler::ChangeState);
  type.Method("OnClicked", &CharacterHandler::OnClicked);
  type.Method("OnDragStarted", &CharacterHandler::OnDragStarted);
  type.Method("OnDropStarted", &CharacterHandler::OnDropStarted);
  type.Method("OnDropEnded", &CharacterHandler::OnDropEnded);
  type.Method("OnAttachPreviewStarted", &CharacterHandler::OnAttachPreviewStarted);
  type.Method("OnAttachPreviewAnchorChanged", &CharacterHandler::OnAttachPreviewAnchorChanged);
  type.Method("OnAttachPreviewEnded", &CharacterHandler::OnAttachPreviewEnded);
  type.Method("OnAttachedConfirmInteraction", &CharacterHandler::OnAttachedConfirmInteraction);
  type.Method("OnAttachedToAnchor", &CharacterHandler::OnAttachedToAnchor);
  type.Method("OnDetachedFromAnchor", &CharacterHandler::OnDetachedFromAnchor);
  type.Method("OnAttachedToStack", &CharacterHandler::OnAttachedToStack);
  type.Method("OnDetachedFromStack", &CharacterHandler::OnDetachedFromStack);
  type.Authoring(&CharacterHandler::Author);
  type.Order(-10);  // before the drag component
}

namespace {
constexpr const char *Idle = "CharacterIdleState", *HoldingAnimation = "CharacterHoldingAnimationState",
                     *LoopingInteraction = "CharacterLoopingInteractionState",
                     *LoopingHandsFree = "CharacterLoopingHandsFreeState";

bool Holds(const Ref<IAnchor>& anchor, const Tag& tag) {
  return anchor && AttachmentsExtensions::IsPlaceOfKind(*anchor, tag);
}

void ToggleRigHandAnchors(const Ref<RigHandler>& rig, bool isOn, bool updatesRig) {
  if (!rig) return;
  rig->ToggleRigHandAnchors(isOn);
  if (!updatesRig) return;
  if (isOn) {
    rig->RestoreHandStates();
  } else {
    rig->ReleaseHands();
  }
}
}  // namespace

void CharacterHandler::Author(Authoring& authoring) {
  authoring.Default(_animatorHandler, GetComponent<AnimatorHandler>());
  authoring.Default(_attachment, GetComponent<IAttachment>());
  authoring.Default(_attachmentAnimation, GetComponent<AttachmentAnimation>());
  authoring.Default(_anchoringReceiver, GetComponent<AnchoringSolverCallbackReceiver>());
  authoring.Default(_proximityTrigger, GetBelow<ProximityTrigger>(Inactive::Include));
}

Ref<RigHandler> CharacterHandler::GetRigHandler() const { return GetComponent<RigHandler>(); }
Ref<CharacterMenu> CharacterHandler::GetCharacterMenu() const { return GetBelow<CharacterMenu>(Inactive::Include); }
Ref<ProximityZone> CharacterHandler::CurrentProximityZone() const {
  return _proximityTrigger ? _proximityTrigger->CurrentZone() : Ref<ProximityZone>();
}

// ---- Start ----

void CharacterHandler::OnStart() {
  ProcessAnimatorTags();
  InitializeStateMachine();
  if (const Ref<RigHandler> rig = GetRigHandler()) rig->Initialize();
  SetStartingState();
  CharacterStarted(this);
}

void CharacterHandler::ProcessAnimatorTags() {
  if (!_character || !_animatorHandler || !_tagAnimations) return;
  for (const Ref<Renderer>& renderer : _character->Renderers()) {
    const auto tags = renderer ? renderer->GetComponent<SceneObjectTags>() : Ref<SceneObjectTags>();
    if (tags) TagAnimations::ProcessTags(*_animatorHandler, tags->Tags(), *_tagAnimations);
  }
}

void CharacterHandler::InitializeStateMachine() {
  _machine.SetName(OwnObject().Name());
  for (const TypeInfo* type : Types::All<CharacterRootState>()) {
    std::shared_ptr<CharacterRootState> state = type->Make<CharacterRootState>();
    state->Join(*this, std::string(type->Name()));
    if (state->IsFor(*this)) _machine.Add(std::move(state));
  }
  _hasStarted = true;
}

void CharacterHandler::SetStartingState() {
  const bool isAsked = !_initialState.empty() && _initialState != Idle;
  const std::string asked = isAsked ? _initialState : "";
  if (!isAsked) _initialState = HoldingOrIdleState();
  int strongest = 0;
  for (const std::shared_ptr<IState>& state : _machine.States()) {
    const int claim = static_cast<CharacterRootState&>(*state).ClaimStart(asked);
    if (claim <= strongest) continue;
    strongest = claim;
    _initialState = state->Name();
  }
  // It is about to find its place: the end of that drop leads into the state.
  const auto drag = GetComponent<DollhouseDragAndDroppable>();
  const bool isHeld = drag && drag->IsDragging(), isPlaced = !drag || drag->WasCancelled() || isHeld;
  if (isPlaced && !isHeld && !IsSeated()) SitIfHighUp();  // as when the room was left
  ChangeState(isPlaced ? std::exchange(_initialState, {}) : HoldingOrIdleState());
}

// ---- States ----

std::string CharacterHandler::StateName() const {
  const Ref<IState> state = _machine.GetState();
  return state ? state->Name() : _initialState;
}

void CharacterHandler::ChangeState(const std::string& name) {
  if (!_hasStarted) {
    _initialState = name;
    return;
  }
  if (StateName() == name) return;
  if (_machine.Get(name)) return _machine.SetState(name);
  Log::Warning(OwnObject().Name() + " has no state " + name, OwnObject());
  if (StateName() != Idle) _machine.SetState(Idle);
}

bool CharacterHandler::CanGoToHoldingAnimationState() const {
  const Ref<RigHandler> rig = GetRigHandler();
  if (!rig || !rig->IsHoldingAnimatedItem()) return false;
  const Ref<CharacterRootState> state = CurrentState();
  return !state || state->Allows().AnimateHeldItem;
}

std::string CharacterHandler::HoldingOrIdleState() const {
  return CanGoToHoldingAnimationState() ? HoldingAnimation : Idle;
}

std::string CharacterHandler::ProcessAnchorForState(const Ref<IAnchor>& anchor) const {
  if (Holds(anchor, PropTags::LoopingInteraction)) return LoopingInteraction;
  if (CanGoToHoldingAnimationState()) return HoldingAnimation;
  return Holds(anchor, PropTags::HandsFreeLoopingInteraction) ? LoopingHandsFree : Idle;
}

std::string CharacterHandler::ProcessAnchorsForState() const {
  const std::string state = _currentAnchor ? ProcessAnchorForState(_currentAnchor) : Idle;
  return state == Idle && _currentIndirectAnchor ? ProcessAnchorForState(_currentIndirectAnchor) : state;
}

// ---- What happens to it ----

void CharacterHandler::Trace(const char* callback) const {
  if (_enableCallbackDebugLog) Log::Message(callback + (": frame " + std::to_string(Time::Frame())), OwnObject());
}

void CharacterHandler::OnClicked() {
  Trace("OnClicked via PointerTrigger");
  if (const Ref<CharacterRootState> state = CurrentState()) state->OnClicked();
  GameEventDispatcher::DispatchEvent(CharacterTappedEvent());
}

void CharacterHandler::OnDragStarted() {
  Trace("OnDragStarted via DollhouseDragAndDrop");
  const auto drag = GetComponent<DollhouseDragAndDroppable>();
  if ((_currentAnchor || _isPerched) && drag && drag->IsOverItsPlace()) return;  // it keeps its seat until taken away
  _currentAnchor = {};
  _isPerched = false;
  RimWhatItWears();
  ChangeState("CharacterDraggingState");
}

void CharacterHandler::OnDropStarted(bool isConfirmed) {
  if (!isConfirmed) return;
  Trace("OnDropStarted via StackingSolver");
  ChangeState("CharacterDroppingState");
}

void CharacterHandler::OnDropEnded() {
  Trace("OnDropEnded via DollhouseDragAndDrop");
  if (_currentAnchor) return;
  SitIfHighUp();
  ChangeState(_initialState.empty() ? HoldingOrIdleState() : std::exchange(_initialState, {}));
}

// It may have been dressed anew since it was held last.
void CharacterHandler::RimWhatItWears() {
  const auto visuals = GetComponent<VisualHandler>();
  const Ref<OutlineEffect> rim = visuals ? visuals->Outline() : nullptr;
  if (!rim || !_character) return;
  rim->RemoveRenderers(std::vector(rim->Renderers()));
  rim->AddRenderers(_character->Renderers());
}

// Its drop went to the front edge: StackingSolver.SitsAbove.
void CharacterHandler::SitIfHighUp() {
  constexpr float High = 0.4f, Lift = 0.03f;  // metres
  const Vec3 place = OwnObject().Position();
  _isPerched = place.y >= High &&
               Physics::Raycast({place + Vec3(0, Lift, 0), {0, -1, 0}}, {.Layers = HouseLayers::Surfaces}, 2 * Lift);
  if (_isPerched && _animatorHandler) _animatorHandler->SetFloat("Attached", 1);
}

bool CharacterHandler::IsSeated() const {
  return _isPerched || (_currentAnchor && !_currentAnchor->Root()->GetComponent<ISurface>());
}

bool CharacterHandler::IsSitting() const {
  const float place = _animatorHandler ? _animatorHandler->GetFloat("Attached") : 0;
  return place > 0.5f && place < 1.5f;
}

bool CharacterHandler::IsLying() const {
  const float place = _animatorHandler ? _animatorHandler->GetFloat("Attached") : 0;
  return place > 1.5f && place < 2.5f;
}

void CharacterHandler::BeginPreview() {
  _currentPreviewAnchor = _anchoringReceiver ? _anchoringReceiver->Anchor : Ref<IAnchor>();
  if (Holds(_currentPreviewAnchor, PropTags::LoopingInteraction)) ToggleRigHandAnchors(GetRigHandler(), false, true);
  if (_attachmentAnimation) _attachmentAnimation->Attached(_attachment, _currentPreviewAnchor);
}

void CharacterHandler::EndPreview() {
  if (Holds(_currentPreviewAnchor, PropTags::LoopingInteraction)) ToggleRigHandAnchors(GetRigHandler(), true, true);
  if (_attachmentAnimation) _attachmentAnimation->Detached(_attachment, _currentPreviewAnchor);
}

void CharacterHandler::OnAttachPreviewStarted() {
  Trace("OnAttachPreviewStarted via AnchoringSolver");
  BeginPreview();
  ChangeState("CharacterAttachPreviewState");
}

void CharacterHandler::OnAttachPreviewAnchorChanged() {
  EndPreview();
  BeginPreview();
}

void CharacterHandler::OnAttachPreviewEnded() {
  Trace("OnAttachPreviewEnded via AnchoringSolver");
  EndPreview();
  ChangeState("CharacterDraggingState");
  _currentPreviewAnchor = {};
}

void CharacterHandler::OnAttachedConfirmInteraction(bool isConfirmed) {
  Trace("OnAttachedConfirmInteraction via AnchoringSolver");
  if (!isConfirmed) EndPreview();
  _currentPreviewAnchor = {};
}

void CharacterHandler::OnAttachedToAnchor(Ref<IAttachment>, Ref<IAnchor> anchor) {
  Trace("OnAttachedToAnchor via Attachment");
  _currentAnchor = anchor;
  if (Holds(anchor, PropTags::LoopingInteraction)) ToggleRigHandAnchors(GetRigHandler(), true, false);
  ChangeState(ProcessAnchorForState(anchor));
}

void CharacterHandler::OnDetachedFromAnchor() {
  Trace("OnDetachedFromAnchor via Attachment");
  _currentAnchor = {};
}

void CharacterHandler::OnHoverStart(Handle<CharacterHoverReactionData> reaction) {
  Trace("OnHoverStart via CharacterHoverBehaviour");
  const Ref<CharacterRootState> state = CurrentState();
  if (!reaction || !state || !state->Allows().BeHovered) return;
  _hoverReaction = std::move(reaction);
  ChangeState("CharacterPropHoverState");
}

void CharacterHandler::OnHoverEnd() {
  Trace("OnHoverEnd via CharacterHoverBehaviour");
  _hoverReaction = {};
}

// Whoever sleeps in a bed sleeps on when that is moved.
void CharacterHandler::OnAttachedToStack(Ref<IAnchor> anchor, Ref<IAttachment>) {
  _currentIndirectAnchor = anchor;
  ChangeState(ProcessAnchorsForState());
}

void CharacterHandler::OnDetachedFromStack() {
  _currentIndirectAnchor = {};
  ChangeState(_currentAnchor ? ProcessAnchorForState(_currentAnchor) : HoldingOrIdleState());
}
