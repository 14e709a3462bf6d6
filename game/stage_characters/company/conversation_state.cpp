// CharacterConversationState: a doll's part of a talk.
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/stage_characters/company/company_state.h"
#include "game/stage_characters/company/conversation.h"
#include "game/stage_characters/company/conversation_bubble.h"
#include "game/visuals/animators/animator_handler.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/random.h"
#include "object/type.h"

class ConversationEventProcessor : public ICharacterEventProcessor {
 public:
  std::string CharacterState() const override { return "CharacterConversationState"; }
  bool ProcessEvent(IEventData& event, CharacterReactionHandler& doll) override {
    auto* talk = dynamic_cast<ConversationEvent*>(&event);
    if (!talk) return false;
    if (talk->IsSettled)
      doll.Talk = talk->Talk;
    else
      talk->AvailableParticipants.push_back(doll);
    return talk->IsSettled;
  }
};

class CharacterConversationState : public CompanyState {
 public:
  void Enter() override {
    _talk = Company().Talk;
    _place = Handler().OwnObject().Position();
    _facing = Handler().OwnObject().Rotation();
    _hasEnded = false;
    CompanyState::Enter();
    if (!_talk) return;
    const Handle<CharacterAnimatorEvents> events = Handler().AnimatorEvents();
    if (!_talk->IsInterrupted && (!events || !events->TopicReactionComplete)) {
      Log::Error("Couldn't listen to TopicReactionComplete. Aborting conversation.", Handler());
      _talk->IsInterrupted = true;
    }
    BeginTurn();
  }

  std::string Update() override {
    if (_talk && !_hasEnded) {
      if (!IsPartnerThere() || HasBeenMoved()) _talk->IsInterrupted = true;
      if (_talk->IsInterrupted)
        End();
      else if (_talk->Turn != _turn)
        BeginTurn();
    }
    return CompanyState::Update();
  }

  void Exit() override {
    if (_talk && !_talk->IsOver()) _talk->IsInterrupted = true;
    End();
    _talk = {};
    Company().Talk = {};
    CompanyState::Exit();
  }

 private:
  static constexpr float LongestPause = 0.9f;  // seconds; nobody answers like a clock

  bool IsInitiator() const { return _talk->Participants[0].Get() == &Company(); }
  bool IsSpeaker() const { return Conversation::IsSpeaker(_turn, IsInitiator()); }
  bool IsPartnerThere() const {
    const Ref<CharacterReactionHandler> partner = _talk->Participants[IsInitiator() ? 1 : 0];
    return partner && partner->IsActiveAndEnabled();
  }
  // Whoever takes its chair along, or turns it, wants something else of it.
  bool HasBeenMoved() const {
    const SceneObject& doll = Handler().OwnObject();
    return glm::distance(doll.Position(), _place) > 0.03f || std::abs(glm::dot(doll.Rotation(), _facing)) < 0.999f;
  }

  void BeginTurn() {
    _turn = _talk->Turn;
    _isAnswering = false;
    _pause = Random::Range(0.0f, LongestPause);
    if (_talk->IsOver()) return End();
    if (!IsSpeaker()) return Play("Listen", &CharacterAnimatorEvents::ListenReactionStarted);
    if (const auto bubble = Company().Bubble()) {
      bubble->SetTopic(_talk->CurrentTopic());
      bubble->Show();
    }
    Play("Talk", &CharacterAnimatorEvents::TalkingComplete);
  }

  std::string Next() override {
    if (!_talk || _hasEnded) return CompanyState::Next();
    if (IsSpeaker()) {
      HideBubble();
    } else if ((_pause -= Time::Delta()) > 0) {
      return Name();
    } else if (!std::exchange(_isAnswering, true)) {
      _pause = Random::Range(0.0f, LongestPause);
      const auto& answers = Conversation::ResponsesTo(Conversation::Topic(_talk->CurrentTopic()));
      if (Animators()) Animators()->SetInt("ReactionType", int(answers[size_t(Random::Range(0, 3))]));
      Play("ListenReaction", &CharacterAnimatorEvents::TopicReactionComplete);
    } else if (_talk->Turn == _turn) {
      ++_talk->Turn;
    }
    return Name();
  }

  void End() {
    if (std::exchange(_hasEnded, true)) return;
    if (_talk && !_talk->IsInterrupted && IsInitiator()) Company().IdleTimeFactor = 1.1f;
    Company().RestFromTalks();
    HideBubble();
    Stop();
  }
  void HideBubble() {
    if (const auto bubble = Company().Bubble()) bubble->Hide();
  }

  std::shared_ptr<Conversation> _talk;
  int _turn = 0;
  float _pause = 0;  // what is left of it, before this doll answers and before the next turn
  bool _isAnswering = false, _hasEnded = false;
  Vec3 _place;
  Quat _facing;
};

TYPE(ConversationEventProcessor, "Vantor.VIX.Characters.ReactableEvents.ConversationEventProcessor") {
  type.Base<ICharacterEventProcessor>();
}
TYPE(CharacterConversationState, "Vantor.VIX.Characters.Controller.States.CharacterConversationState") {}
