/*
 * Shows a picture of the topic in a bubble beside the doll's head. Show and Hide tween the button
 * root between its shown place and nothing, while OnLateUpdate moves the whole bubble after the
 * head, turns it like the camera and points the tail. The two work on different objects, so they
 * don't disturb each other.
 */
#include "game/stage_characters/company/conversation_bubble.h"

#include <algorithm>

#include "game/characters/character_instance.h"
#include "game/stage_characters/beside_head.h"
#include "game/stage_characters/character_handler.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(ConversationBubble, "Vantor.VIX.Characters.Conversation.ConversationBubble") {
  type.Base<Component>();
  type.Field("TransitionDuration", &ConversationBubble::_transitionDuration).NonNegative();
  type.Field("ButtonRoot", &ConversationBubble::_buttonRoot);
  type.Field("ButtonRootShownPosition", &ConversationBubble::_buttonRootShownPosition);
  type.Field("TopicSprites", &ConversationBubble::_topicSprites);
  type.Field("Handler", &ConversationBubble::_handler);
  type.Field("Tail", &ConversationBubble::_tail);
  type.Field("Width", &ConversationBubble::_width).NonNegative();
}

void ConversationBubble::OnWake() {
  // A Show that came before waking must not be undone here.
  if (!_buttonRoot || _isMenuShowing) return;
  _buttonRoot->SetLocalPosition({});
  _buttonRoot->SetLocalScale({});
}

// A topic out of range shows the nearest picture: with nine, 12 becomes 8 and -1 becomes 0.
void ConversationBubble::SetTopic(int topic) {
  for (int i = 0; i < TopicCount(); ++i)
    if (_topicSprites[i]) _topicSprites[i]->SetActive(i == std::clamp(topic, 0, TopicCount() - 1));
}

void ConversationBubble::Show() {
  if (!IsActiveAndEnabled()) return;
  if (!_handler) OwnObject().SetAngles({0, 180, 0});
  MoveTo(_buttonRootShownPosition, 1);
  Shown(this);
  _isMenuShowing = true;
}

void ConversationBubble::Hide() {
  if (!_isMenuShowing) return;
  MoveTo({}, 0);
  Hidden(this);
  _isMenuShowing = false;
}

// It follows the doll softly: ears and mittens fly up in a good talk.
void ConversationBubble::OnLateUpdate() {
  const Ref<ICharacterInstance> doll = _handler ? _handler->CharacterInstance() : nullptr;
  const Ref<Camera> camera = Camera::Main();
  // Goes on following while it shrinks away. Once it is gone, the mark is cleared, so that the
  // next Show starts beside the head instead of gliding there.
  if (!doll || !camera || (!_isMenuShowing && !_scaleTween.IsPlaying())) return void(_isPlaced = false);
  constexpr float FollowSpeed = 4;  // per second
  const Vec3 goal = BesideHead(*doll, _width);
  // The first frame jumps all the way. After that, a frame of 0.05 seconds covers 0.2 of the rest;
  // the cap keeps frames over 0.25 seconds from overshooting.
  const float share = std::exchange(_isPlaced, true) ? std::min(FollowSpeed * Time::Delta(), 1.0f) : 1;
  OwnObject().SetPosition(glm::mix(OwnObject().Position(), goal, share));
  OwnObject().SetRotation(camera->OwnObject().Rotation());
  const Ref<SceneObject> head = doll->Bone("Head_skn");
  if (!_tail || !head) return;
  const Vec3 way = glm::conjugate(OwnObject().Rotation()) * (head->Position() - OwnObject().Position());
  // In the bubble's own space, a head straight below gives 0, one level to the right 90.
  _tail->SetLocalAngles({0, 0, glm::degrees(std::atan2(way.x, -way.y))});
}

void ConversationBubble::MoveTo(Vec3 position, float scale) {
  _moveTween.Stop();
  _scaleTween.Stop();
  if (!_buttonRoot) return;
  _moveTween = Tweens::MoveLocal(_buttonRoot, position, _transitionDuration);
  _scaleTween = Tweens::Scale(_buttonRoot, Vec3(scale), _transitionDuration);
}
