/*
 * Turns the doll to the accepted event, and back once it has acted. Enter starts the turn; Next
 * starts the way back and keeps the state by returning its own name until the tween is over, then
 * names idle. Exit clears up as well, since a finger can cut the state short.
 */
#include "game/stage_characters/company/company_state.h"

#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/stage_characters/hands/hand_poses.h"
#include "game/stage_characters/rig_handler.h"
#include "game/visuals/animators/animator_handler.h"

namespace {
constexpr float BackTime = 0.5f, CalledAwayTime = 0.15f;  // seconds
}

CharacterReactionHandler& CompanyState::Company() const { return *Handler().GetComponent<CharacterReactionHandler>(); }

void CompanyState::Enter() {
  ActingState::Enter();
  _isGoingBack = false;
  if (IsTurning()) Company().RotateToEvent();
}

std::string CompanyState::Next() {
  // The exchange lets this run once per stay; restarting the tween on each call would keep it from
  // ending.
  if (!std::exchange(_isGoingBack, true)) {
    RestHands();
    Company().RotateBackToDefault(BackTime);
  }
  return Company().IsRotating() ? Name() : "CharacterIdleState";
}

void CompanyState::Exit() {
  RestHands();
  Company().RotateBackToDefault(CalledAwayTime);
  if (Rig()) Rig()->SetLookAtEnabled(false);
  ActingState::Exit();
}

void CompanyState::PrepareHands() {
  const bool isFull = Rig() && Rig()->IsHoldingAnything();
  if (Animators()) Animators()->SetFloat("HandsFull", isFull);
  if (const auto hands = Handler().GetComponent<HandPoses>()) hands->SetGesturing(!isFull);
}

void CompanyState::RestHands() {
  if (const auto hands = Handler().GetComponent<HandPoses>()) hands->SetGesturing(false);
}

// It answers the child, in its own way.
void CompanyState::OnClicked() { Handler().ChangeState("CharacterIdleBreakState"); }
void CompanyState::OnOffered() { Handler().ChangeState("CharacterIdleState"); }
