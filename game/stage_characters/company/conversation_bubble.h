#pragma once
// ConversationBubble: what a doll thinks or speaks of, in a bubble beside its head: one of several pictures.
//
//   bubble->SetTopic(0);
//   bubble->Show();
//
// One that has a Handler stands where BesideHead puts it, its tail turned towards the doll; else it stays where it is.
#include <vector>

#include "animation/tween.h"
#include "game/ui/elements/ui_element.h"

class CharacterHandler;

class ConversationBubble : public Component, public IShowable, public IHideable {
  DESCRIBED;

 public:
  int TopicCount() const { return int(_topicSprites.size()); }
  void SetTopic(int topic);  // the nearest that it has
  void Show() override;      // turned to the child, wherever the doll looks
  void Hide() override;

 protected:
  void OnWake() override;
  void OnDisabled() override { Hide(); }
  void OnLateUpdate() override;

 private:
  void MoveTo(Vec3 position, float scale);

  float _transitionDuration = 0.3f;  // seconds
  Ref<SceneObject> _buttonRoot;      // grows out of this object's origin
  Vec3 _buttonRootShownPosition;     // local
  std::vector<Ref<SceneObject>> _topicSprites;
  Ref<CharacterHandler> _handler;
  Ref<SceneObject> _tail;  // points down
  float _width = 0.42f;    // metres
  bool _isMenuShowing = false, _isPlaced = false;
  Tween _moveTween, _scaleTween;
};
