#pragma once
// CharacterReactionHandler: what a doll knows of the others and of what happens around it: who, where, since when.
// Stands on the doll's root. Each event is offered to its processors, in their order; the first that accepts it names
// the state in which the doll answers.
//
//   "CharacterReactionHandler": { "EventProcessors": [{ "type": "GreetingsEventProcessor" }, ...] }
//
//   class SneezeEventProcessor : public ICharacterEventProcessor { ... };   // somebody sneezes: bless you!
#include <memory>
#include <vector>

#include "animation/tween.h"
#include "game/scene/triggers/reactable_events.h"
#include "scene/component.h"

class CharacterHandler;
class CharacterReactionHandler;
class ConversationBubble;
struct Conversation;

class ICharacterEventProcessor {
 public:
  virtual ~ICharacterEventProcessor() = default;
  virtual std::string CharacterState() const = 0;  // in which the doll answers
  virtual bool ProcessEvent(IEventData& event, CharacterReactionHandler& doll) = 0;
};

class CharacterReactionHandler : public Component, public IEventProcessor {
  DESCRIBED;

 public:
  CharacterHandler& Character() const;
  bool IsRangeDependent() const override { return true; }
  void ProcessEvent(IEventData& event) override;  // it answers, if it can
  std::string AcceptEvent(IEventData& event);     // the state in which it will; empty: it can't

  // Whether it has time for such an event: it stands or sits about, and hears and sees the place.
  bool CanProcessEvent(const IEventData& event) const;
  bool IsValidEventPosition(Vec3 point, bool isCompany) const;
  // It is idle, no talk has just been, and no child is about to use its menu.
  bool CanBeInConversation() const;
  void RestFromTalks();
  float SinceLastTalk() const;      // seconds
  Vec3 EyesLookAtPosition() const;  // between its eyes

  // For the states. It turns to where the last event was, with its body or, seated, its chest; and back.
  void RotateToEvent();
  void RotateBackToDefault(float seconds);
  bool IsRotating() const { return _turn.IsPlaying(); }

  Ref<ConversationBubble> Bubble() const { return _bubble; }
  std::shared_ptr<Conversation> Talk;  // in which it is
  float IdleTimeFactor = 1;            // of the next time in which nothing happens
  bool IsSoloGreetings = false;        // nobody is there: it greets the child
  std::string ReactionAnimation;       // the trigger that the last surprise asked for

 private:
  bool IsBehindWall(Vec3 point) const;
  Ref<SceneObject> Model() const;

  std::vector<std::unique_ptr<ICharacterEventProcessor>> _eventProcessors;
  Ref<ConversationBubble> _bubble;
  Vec3 _lastEventPosition;
  float _furthestSeated = 1;                               // degrees to the side, for such an event
  float _lastReactionTime = -1000, _lastTalkTime = -1000;  // seconds
  Tween _turn;
};
