#include "game/stage_characters/refusing/conversation_bubble.h"

#include <algorithm>

#include "object/type.h"

TYPE(ConversationBubble, "Vantor.VIX.Characters.Conversation.ConversationBubble") {
  type.Base<Component>();
  type.Field("TransitionDuration", &ConversationBubble::_transitionDuration).NonNegative();
  type.Field("ButtonRoot", &ConversationBubble::_buttonRoot);
  type.Field("ButtonRootShownPosition", &ConversationBubble::_buttonRootShownPosition);
  type.Field("TopicSprites", &ConversationBubble::_topicSprites);
}

void ConversationBubble::OnWake() {
  if (!_buttonRoot || _isMenuShowing) return;
  _buttonRoot->SetLocalPosition({});
  _buttonRoot->SetLocalScale({});
}

void ConversationBubble::SetTopic(int topic) {
  for (int i = 0; i < TopicCount(); ++i)
    if (_topicSprites[i]) _topicSprites[i]->SetActive(i == std::clamp(topic, 0, TopicCount() - 1));
}

void ConversationBubble::Show() {
  if (!IsActiveAndEnabled()) return;
  OwnObject().SetAngles({0, 180, 0});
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

void ConversationBubble::MoveTo(Vec3 position, float scale) {
  _moveTween.Stop();
  _scaleTween.Stop();
  if (!_buttonRoot) return;
  _moveTween = Tweens::MoveLocal(_buttonRoot, position, _transitionDuration);
  _scaleTween = Tweens::Scale(_buttonRoot, Vec3(scale), _transitionDuration);
}
