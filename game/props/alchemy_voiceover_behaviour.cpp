// AlchemyVoiceoverBehaviour: what the narrator says of recipes. One serves a whole floor. Of all lines that fit a
// recipe the first one is spoken that may be.
//
//   "AlchemyVoiceoverBehaviour": {
//     "AlchemyVORequirements": [{ "OutputTags": ["Cake"], "VoiceoverResource": "Voiceovers/NarratorCake" }]
//   }
#include <vector>

#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/audio_video/voiceovers/voiceover_player.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/scene/tags/tag_comparison.h"
#include "object/type.h"

class AlchemyVoiceoverBehaviour : public Component {
  DESCRIBED;

 public:
  struct AlchemyVORequirements {
    // Of the recipe; none: any.
    std::vector<Tag> InputTags, OutputTags;
    TagComparisonMode InputComparisonMode = TagComparisonMode::And, OutputComparisonMode = TagComparisonMode::And;
    VoiceoverPlayer::TriggerSetup TriggerSetup;
    Handle<::VoiceoverResource> VoiceoverResource;

    bool Fit(const Combination& recipe) const {
      const std::vector<Tag> none;
      return TagsComparer::AreTagsMatching(InputComparisonMode, InputTags, recipe.Input.value_or(none)) &&
             TagsComparer::AreTagsMatching(OutputComparisonMode, OutputTags, recipe.Output.value_or(none));
    }
  };

 protected:
  void OnEnabled() override {
    GameEventDispatcher::AddEventHandler<AlchemyGameEvent>(this, &AlchemyVoiceoverBehaviour::OnAlchemyGameEvent);
  }
  void OnDisabled() override {
    GameEventDispatcher::RemoveEventHandler<AlchemyGameEvent>(this, &AlchemyVoiceoverBehaviour::OnAlchemyGameEvent);
  }

 private:
  void OnAlchemyGameEvent(const AlchemyGameEvent& event) {
    for (const AlchemyVORequirements& one : _alchemyVORequirements)
      if (one.Fit(event.Operation->Combination()) && VoiceoverPlayer::Play(one.TriggerSetup, one.VoiceoverResource))
        return;
  }

  std::vector<AlchemyVORequirements> _alchemyVORequirements;
};

TYPE(AlchemyVoiceoverBehaviour::AlchemyVORequirements, "Vantor.VIX.Audio.AlchemyVORequirements") {
  using Requirements = AlchemyVoiceoverBehaviour::AlchemyVORequirements;
  type.Field("InputTags", &Requirements::InputTags);
  type.Field("InputComparisonMode", &Requirements::InputComparisonMode);
  type.Field("OutputTags", &Requirements::OutputTags);
  type.Field("OutputComparisonMode", &Requirements::OutputComparisonMode);
  type.Field("TriggerSetup", &Requirements::TriggerSetup);
  type.Field("VoiceoverResource", &Requirements::VoiceoverResource);
}
TYPE(AlchemyVoiceoverBehaviour, "Vantor.VIX.Audio.AlchemyVoiceoverBehaviour") {
  type.Base<Component>();
  type.Field("AlchemyVORequirements", &AlchemyVoiceoverBehaviour::_alchemyVORequirements);
}
