#pragma once
// Conversation: two dolls talk. In each turn one speaks of something, which its bubble shows, and the other answers.
//
//   if (Conversation::Begin(*doll)) return "CharacterConversationState";   // somebody is there who has time
//
// Both states share it: who leaves ends it for the other one too.
#include <array>
#include <memory>
#include <optional>
#include <vector>

#include "game/stage_characters/company/company_events.h"

struct Conversation {
  // In the order of the bubble's pictures.
  enum Topic { Dessert, Fashion, Friends, Meal, NightGala, Music, Potion, School, Slushie, NumTopics };
  enum class Response { Approving, Cheering, Delighted, Hungry, Laughing, Love, Surprised, Yuck };

  std::array<Ref<CharacterReactionHandler>, 2> Participants;  // who began it comes first
  std::vector<int> Topics;                                    // talked of from the last to the first
  int Turn = 0;
  bool IsInterrupted = false;
  std::optional<bool> IsHeard;  // else they only move their mouths; decided at the first word

  bool IsOver() const { return IsInterrupted || Turn >= int(Topics.size()); }
  int CurrentTopic() const { return Topics[Topics.size() - 1 - size_t(Turn)]; }
  // They take turns, so that who began has the last word.
  static bool IsSpeaker(int turn, bool isInitiator) { return (turn % 2 == 0) == isInitiator; }

  static std::vector<int> GenerateTopics(int amount, int range, bool isUnique);
  static const std::array<Response, 3>& ResponsesTo(Topic topic);

  // The nearest doll that can talk now does so, or one that was left out for long; false: there is none. `initiator` is
  // to follow in the same frame.
  static bool Begin(CharacterReactionHandler& initiator);
};

struct ConversationEvent : ICompanyEvent {
  using ICompanyEvent::ICompanyEvent;
  std::shared_ptr<Conversation> Talk;
};
