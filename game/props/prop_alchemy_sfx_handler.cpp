// PropAlchemySFXHandler: what is heard of recipes: a chop, a roll, a ding. One serves a whole floor. The first of its
// sounds that fits a recipe plays when the first dish appears.
//
//   "PropAlchemySFXHandler": {
//     "AlchemySFXRequirements": [{ "InputTags": ["Knife"], "AudioAsset": "sounds/kitchen/chop" }]
//   }
#include <algorithm>
#include <vector>

#include "audio/audio_source.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/audio_video/service/audio_service.h"
#include "game/audio_video/sounds/audio_asset.h"
#include "game/core/services/game_event_dispatcher.h"
#include "object/type.h"

class PropAlchemySFXHandler : public Component {
  DESCRIBED;

 public:
  struct AlchemySFXRequirements {
    std::vector<Tag> InputTags, OutputTags;  // all of these are the recipe's; none: any recipe
    Handle<::AudioAsset> AudioAsset;

    bool Fit(const Combination& recipe) const {
      const auto areAmong = [](const std::vector<Tag>& wanted, const auto& tags) {
        return std::ranges::all_of(
            wanted, [&](const Tag& tag) { return tags && std::ranges::find(*tags, tag) != tags->end(); });
      };
      return areAmong(InputTags, recipe.Input) && areAmong(OutputTags, recipe.Output);
    }
  };

 protected:
  void OnEnabled() override {
    GameEventDispatcher::AddEventHandler<AlchemyGameEvent>(this, &PropAlchemySFXHandler::OnAlchemyGameEvent);
  }
  void OnDisabled() override {
    GameEventDispatcher::RemoveEventHandler<AlchemyGameEvent>(this, &PropAlchemySFXHandler::OnAlchemyGameEvent);
  }

 private:
  void OnAlchemyGameEvent(const AlchemyGameEvent& event) {
    const auto fitting = std::ranges::find_if(_alchemySFXRequirements, [&](const AlchemySFXRequirements& one) {
      return one.Fit(event.Operation->Combination());
    });
    if (fitting == _alchemySFXRequirements.end() || !fitting->AudioAsset) return;
    event.Operation->ObjectInstantiated.Add(
        this, [this, sound = fitting->AudioAsset](Ref<CombinationOperation> recipe, Ref<SceneObject> dish) {
          if (IsActiveAndEnabled() && recipe->Output.front() == dish) sound->Play(HeardAt(*dish));
        });
  }

  std::vector<AlchemySFXRequirements> _alchemySFXRequirements;  // the most special ones first
};

TYPE(PropAlchemySFXHandler::AlchemySFXRequirements, "Vantor.VIX.Audio.AlchemySFXRequirements") {
  using Requirements = PropAlchemySFXHandler::AlchemySFXRequirements;
  type.Field("InputTags", &Requirements::InputTags);
  type.Field("OutputTags", &Requirements::OutputTags);
  type.Field("AudioAsset", &Requirements::AudioAsset);
}
TYPE(PropAlchemySFXHandler, "Vantor.VIX.Audio.PropAlchemySFXHandler") {
  type.Base<Component>();
  type.Field("AlchemySFXRequirements", &PropAlchemySFXHandler::_alchemySFXRequirements);
}
