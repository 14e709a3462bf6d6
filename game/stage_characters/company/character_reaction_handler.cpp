/*
 * Decides whether a doll answers an event and turns it towards the place. ProcessEvent enters the
 * state that AcceptEvent names; AcceptEvent first filters by angle, walls, current state and rest,
 * then asks the processors. An accepted event leaves its place and the seated limit in fields that
 * RotateToEvent reads, so a state turns the doll after acceptance, and RotateBackToDefault undoes
 * that. Talks have a clock of their own, apart from that of reactions.
 */
#include "game/stage_characters/company/character_reaction_handler.h"

#include <algorithm>

#include "game/characters/character_instance.h"
#include "game/core/house_layers.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/character_menu.h"
#include "game/stage_characters/company/conversation.h"
#include "game/stage_characters/company/conversation_bubble.h"
#include "game/stage_characters/company/turning.h"
#include "game/stage_characters/looks/character_look_at.h"
#include "game/visuals/animators/animator_handler.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/physics.h"

TYPE(ICharacterEventProcessor, "Vantor.VIX.Characters.ReactableEvents.ICharacterEventProcessor") {}
TYPE(CharacterReactionHandler, "Vantor.VIX.Characters.Controller.CharacterReactionHandler") {
  type.Base<Component>();
  type.Field("EventProcessors", &CharacterReactionHandler::_eventProcessors);
  type.Field("Bubble", &CharacterReactionHandler::_bubble);
}

namespace {
constexpr float ReactionCooldownTime = 2, RestFromTalksTime = 20, TurnTime = 0.5f;  // seconds

bool IsCompany(const IEventData& event) { return dynamic_cast<const ICompanyEvent*>(&event) != nullptr; }
}  // namespace

// The CharacterHandler has to stand on the same object.
CharacterHandler& CharacterReactionHandler::Character() const { return *GetComponent<CharacterHandler>(); }

Ref<SceneObject> CharacterReactionHandler::Model() const {
  const Ref<ICharacterInstance> doll = Character().CharacterInstance();
  return doll ? doll->Root() : Ref<SceneObject>();
}

Vec3 CharacterReactionHandler::EyesLookAtPosition() const {
  const Ref<ICharacterInstance> doll = Character().CharacterInstance();
  const Ref<SceneObject> left = doll ? doll->Bone("Eye_L_skn") : nullptr, right = doll ? doll->Bone("Eye_R_skn") : left;
  // Without a body, or with an eye bone missing, a point 0.7 above the doll's origin stands in, so
  // that distances and rays still have a start.
  return left && right ? (left->Position() + right->Position()) / 2.0f : OwnObject().Position() + Vec3(0, 0.7f, 0);
}

// ---- What happens ----

void CharacterReactionHandler::ProcessEvent(IEventData& event) {
  // Acceptance comes before the change of state: a CompanyState turns to the stored place as soon
  // as it is entered.
  const std::string state = AcceptEvent(event);
  if (!state.empty()) Character().ChangeState(state);
}

std::string CharacterReactionHandler::AcceptEvent(IEventData& event) {
  if (!CanProcessEvent(event)) return {};
  const auto accepting =
      std::ranges::find_if(_eventProcessors, [&](const auto& one) { return one->ProcessEvent(event, *this); });
  // A refused event changes neither the stored place nor the time of the last reaction, so it
  // costs no rest.
  if (accepting == _eventProcessors.end()) return {};
  const Ref<ICharacterInstance> body = Character().CharacterInstance();
  const Ref<SceneObject> chest = body ? body->Bone("Spine_03_skn") : nullptr;
  _lastEventPosition = event.EventPosition;
  // With the chest at 0.8, an event on the floor at 0 is looked at as if it were at 0.8; one at
  // 1.2 stays there.
  if (chest) _lastEventPosition.y = std::max(_lastEventPosition.y, chest->Position().y);  // its face stays in sight
  _furthestSeated = IsCompany(event) ? Turning::SeatedCompany : Turning::SeatedReaction;
  _lastReactionTime = Time::Now();
  return (*accepting)->CharacterState();
}

bool CharacterReactionHandler::CanProcessEvent(const IEventData& event) const {
  if (!IsValidEventPosition(event.EventPosition, IsCompany(event)) || IsBehindWall(event.EventPosition)) return false;
  // A talk has stricter rules of its own and skips the two seconds of rest, though accepting one
  // starts them.
  if (dynamic_cast<const ConversationEvent*>(&event)) return CanBeInConversation();
  const std::string state = Character().StateName();
  if (state != "CharacterIdleState" && state != "CharacterIdleBreakState") return false;
  return Time::Now() - _lastReactionTime >= ReactionCooldownTime;
}

bool CharacterReactionHandler::CanBeInConversation() const {
  const auto menu = GetBelow<CharacterMenu>();
  // An idle break is not idle enough here, unlike for other events. A doll without a menu passes
  // the last test.
  return Character().StateName() == "CharacterIdleState" && Time::Now() - _lastTalkTime >= RestFromTalksTime &&
         !(menu && menu->IsShowing());
}

// The clock starts at -1000, so a doll that has not talked yet seems long left out and ranks early
// in Conversation::Begin.
float CharacterReactionHandler::SinceLastTalk() const { return Time::Now() - _lastTalkTime; }
void CharacterReactionHandler::RestFromTalks() { _lastTalkTime = Time::Now(); }

bool CharacterReactionHandler::IsValidEventPosition(Vec3 point, bool isCompany) const {
  // Standing, a doll accepts every direction, and RotateToEvent turns the body as far as it goes.
  // Seated, the limit is the same to both sides.
  if (!Character().IsSeated()) return true;
  const float furthest = isCompany ? Turning::SeatedCompany : Turning::SeatedReaction;
  return std::abs(Turning::AngleTo({OwnObject().Position(), OwnObject().Rotation()}, point)) <= furthest;
}

// What hangs on a wall is not behind it.
bool CharacterReactionHandler::IsBehindWall(Vec3 point) const {
  constexpr float Thickness = 0.1f;
  const Vec3 eyes = EyesLookAtPosition(), way = point - eyes;
  // The ray stops 0.1 short: for a picture 3 away it checks 2.9. A point nearer than 0.1 needs no
  // ray.
  const float distance = glm::length(way) - Thickness;
  return distance > 0 && Physics::Raycast({eyes, way}, {HouseLayers::Walls, Triggers::Skip}, distance);
}

// ---- Where it turns ----

void CharacterReactionHandler::RotateToEvent() {
  const float angle = Turning::AngleTo({OwnObject().Position(), OwnObject().Rotation()}, _lastEventPosition);
  if (const auto look = GetComponent<CharacterLookAt>()) {
    look->SetLookAtPoint(_lastEventPosition);
    look->SetLookAtEnabled(true);
  }
  if (!Character().IsSeated()) {
    // Angles are positive to the right, turns about the upward axis to the left: 30 to the right
    // becomes -30.
    const float turned = std::clamp(-angle, -Turning::FurthestBody, Turning::FurthestBody);
    _turn.Stop();
    if (Model()) _turn = Tweens::TurnLocal(Model(), {0, turned, 0}, TurnTime).With(Ease::InOutQuad);
  } else if (const Ref<AnimatorHandler> animators = Character().Animators()) {
    // The animator gets a share of the limit: 30 degrees with a limit of 60 would give 0.5.
    animators->SetFloat("SittingOrientation", std::clamp(angle / _furthestSeated, -1.0f, 1.0f));
    animators->SetBool("IsChestTurned", true);
  }
}

void CharacterReactionHandler::RotateBackToDefault(float seconds) {
  if (const auto look = GetComponent<CharacterLookAt>()) look->SetLookAtPoint({});
  if (const Ref<AnimatorHandler> animators = Character().Animators()) animators->SetBool("IsChestTurned", false);
  _turn.Stop();
  // If the model is at rest already, no tween starts, so IsRotating is false at once and
  // CompanyState::Next goes straight on to idle.
  if (Model() && Model()->LocalRotation() != Quat())
    _turn = Tweens::TurnLocal(Model(), {}, seconds).With(Ease::InOutQuad);
}
