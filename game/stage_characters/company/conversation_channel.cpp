// ConversationChannel: places that belong together. Who sits in one can talk with who sits in another one, however far
// away that is.
//
//   "ConversationChannel": { "Channels": [{ "Name": "Café", "Places": ["Booth", "Sofa"] }] }
//
// Furniture is named as the room's arrangement names it.
#include <algorithm>

#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/tagged_locator.h"
#include "game/stage_characters/company/character_reaction_handler.h"
#include "game/stage_characters/company/conversation.h"
#include "object/type.h"

class ConversationChannel : public Component, public IEventProcessor {
  DESCRIBED;

 public:
  struct Channel {
    std::string Name;  // for whoever writes it
    std::vector<std::string> Places;
  };

  bool IsRangeDependent() const override { return false; }
  void ProcessEvent(IEventData& event) override {
    auto* talk = dynamic_cast<ConversationEvent*>(&event);
    if (!talk || talk->IsSettled) return;
    const SceneObject& initiator = talk->Talk->Participants[0]->OwnObject();
    const auto channel = std::ranges::find_if(_channels, [&](const Channel& one) { return PlaceOf(initiator, one); });
    if (channel == _channels.end()) return;
    const std::string* place = PlaceOf(initiator, *channel);
    s_dolls.ForEach(CharacterTags::Character, [&](Ref<SceneObject> doll) {
      const std::string* other = PlaceOf(*doll, *channel);
      const auto mind = doll->GetComponent<CharacterReactionHandler>();
      if (!other || other == place || !mind || !mind->CanBeInConversation()) return;
      if (std::ranges::count(talk->AvailableParticipants, mind) == 0) talk->AvailableParticipants.push_back(mind);
    });
  }

 private:
  static const std::string* PlaceOf(const SceneObject& doll, const Channel& channel) {
    for (Ref<const SceneObject> above = doll; above; above = above->Parent()) {
      const auto place = std::ranges::find(channel.Places, above->Name());
      if (place != channel.Places.end()) return &*place;
    }
    return nullptr;
  }

  static inline const TaggedSceneObjectLocator s_dolls;
  std::vector<Channel> _channels;
};

TYPE(ConversationChannel::Channel, "Vantor.VIX.Characters.ReactableEvents.ConversationChannel.Channel") {
  type.Field("Name", &ConversationChannel::Channel::Name);
  type.Field("Places", &ConversationChannel::Channel::Places);
}
TYPE(ConversationChannel, "Vantor.VIX.Characters.ReactableEvents.ConversationChannel") {
  type.Base<Component>();
  type.Field("Channels", &ConversationChannel::_channels);
}
