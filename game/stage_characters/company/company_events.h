#pragma once
// What dolls tell each other.
#include "game/scene/triggers/reactable_events.h"

class CharacterReactionHandler;

// First it goes round, and whoever would answer puts itself forward. Then the sender chooses one of them, and the two
// are told once more.
struct ICompanyEvent : IEventData {
  using IEventData::IEventData;
  std::vector<Ref<CharacterReactionHandler>> AvailableParticipants;
  bool IsSettled = false;
};

struct GreetingsEvent : ICompanyEvent {
  using ICompanyEvent::ICompanyEvent;
};
