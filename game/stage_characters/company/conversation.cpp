/*
 * Finds a partner for a doll that wants to talk, and draws what they talk about. Begin sends one
 * event twice: unsettled, to collect those who would come, then settled, to one candidate after
 * another until one enters the talk. Both dolls hold the same Conversation, so a flag set on it
 * reaches both.
 */
#include "game/stage_characters/company/conversation.h"

#include <algorithm>
#include <utility>

#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/stage_characters/company/conversation_bubble.h"
#include "game/stage_characters/company/turning.h"
#include "object/log.h"
#include "object/random.h"

namespace {
constexpr float Earshot = 2.5f;  // metres
constexpr int NumTurns = 3;

Vec3 PlaceOf(const CharacterReactionHandler& doll) { return doll.OwnObject().Position(); }

// Checks the angle from `one` alone; the other's own limit is tested when it processes the settled
// event.
bool CanFace(const CharacterReactionHandler& one, const CharacterReactionHandler& other) {
  const bool isSeated = one.Character().IsSeated() || other.Character().IsSeated();
  return (isSeated || Turning::AreSideBySide(PlaceOf(one), PlaceOf(other))) &&
         one.IsValidEventPosition(other.EyesLookAtPosition(), true);
}
}  // namespace

std::vector<int> Conversation::GenerateTopics(int amount, int range, bool isUnique) {
  if (isUnique && amount > range) {
    Log::Warning("Too many unique topics requested; ignoring unique request for topic generation.");
    isUnique = false;
  }
  std::vector<int> candidates, topics;
  for (int i = 0; i < range; ++i) candidates.push_back(i);
  while (int(topics.size()) < amount && !candidates.empty()) {
    // Relies on an upper bound that is never drawn: two candidates give 0 or 1.
    const auto drawn = candidates.begin() + Random::Range(0, int(candidates.size()));
    topics.push_back(*drawn);
    if (isUnique) candidates.erase(drawn);
  }
  return topics;
}

const std::array<Conversation::Response, 3>& Conversation::ResponsesTo(Topic topic) {
  using enum Response;
  // Indexed by Topic, so the rows must keep the order of the enum.
  static const std::array<Response, 3> s_topicToResponses[NumTopics] = {
      {Delighted, Hungry, Love},       // Dessert
      {Approving, Cheering, Love},     // Fashion
      {Approving, Love, Surprised},    // Friends
      {Hungry, Yuck, Delighted},       // Meal
      {Cheering, Laughing, Love},      // NightGala
      {Cheering, Love, Surprised},     // Music
      {Laughing, Surprised, Yuck},     // Potion
      {Approving, Surprised, Yuck},    // School
      {Delighted, Hungry, Surprised},  // Slushie
  };
  return s_topicToResponses[topic];
}

bool Conversation::Begin(CharacterReactionHandler& initiator) {
  const Ref<ConversationBubble> bubble = initiator.Bubble();
  if (!bubble || bubble->TopicCount() == 0 || !initiator.CanBeInConversation()) return false;
  ConversationEvent event(initiator.EyesLookAtPosition());
  event.Talk = std::make_shared<Conversation>();
  // Pictures beyond the known topics are left out, since ResponsesTo has no row for them.
  event.Talk->Topics = GenerateTopics(NumTurns, std::min(bubble->TopicCount(), int(NumTopics)), true);
  event.Talk->Participants[0] = initiator;
  ReactableEvents::SendEvent(event, Earshot, {initiator.OwnObject()});

  event.IsSettled = true;
  // Taken out of the event, so that nothing added while it is sent again can disturb the loop.
  std::vector<Ref<CharacterReactionHandler>> others = std::exchange(event.AvailableParticipants, {});
  // The nearest one; but whoever has been left out for more minutes than others comes before them.
  std::ranges::sort(others, {}, [&](const auto& other) {
    // Whole minutes count first: 130 seconds (-2) come before 70 (-1) even from further away,
    // while 70 and 110 are equal and the nearer one wins.
    return std::pair(-int(other->SinceLastTalk() / 60), glm::distance(PlaceOf(*other), PlaceOf(initiator)));
  });
  for (const Ref<CharacterReactionHandler>& other : others) {
    if (!CanFace(initiator, *other)) continue;
    event.Talk->Participants = {initiator, other};
    event.EventPosition = initiator.EyesLookAtPosition();
    other->ProcessEvent(event);
    // ProcessEvent changes the state at once, so its name tells whether the doll joined.
    if (other->Character().StateName() != "CharacterConversationState") continue;
    event.EventPosition = other->EyesLookAtPosition();
    // The partner is already talking. The initiator just accepts, since its caller changes the
    // state; if it can't, the shared flag releases the partner.
    if (!initiator.AcceptEvent(event).empty()) return true;
    event.Talk->IsInterrupted = true;
    return false;
  }
  return false;
}
