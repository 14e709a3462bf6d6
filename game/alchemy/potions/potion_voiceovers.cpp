// What the narrator says of potions: PotionVoiceovers knows the lines, PotionAlchemyVoiceoverBehaviour has one said
// when a potion has been made, in a cauldron or of two bottles; PotionIngredientVoiceovers says what has fallen into a
// bottle.
//
//   "PotionVoiceovers": {
//     "BasicVOs": ["Voiceovers/NarratorPotion_1", "Voiceovers/NarratorPotion_2"],
//     "ExtraVoiceovers": [{ "TagComparison": { "Tags": ["PotionCrystal"], "Mode": "Or" },
//                           "VoiceoverResources": [...] }]
//   },
//   "PotionAlchemyVoiceoverBehaviour": {}
#include <algorithm>

#include "authored/authoring.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/potions/potion_alchemy.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/audio_video/voiceovers/voiceover_manager.h"
#include "game/audio_video/voiceovers/voiceover_maps.h"
#include "game/audio_video/voiceovers/voiceover_player.h"
#include "game/core/services/game_event_dispatcher.h"
#include "object/random.h"
#include "object/type.h"

class PotionVoiceovers : public Component {
  DESCRIBED;

 public:
  struct ExtraVoiceover {
    ::TagComparison TagComparison;
    std::vector<Handle<VoiceoverResource>> VoiceoverResources;
  };

  // Any that fits, but never the same twice running.
  void PlayPotionVoiceover(std::span<const Tag> potionTags) {
    std::vector<Handle<VoiceoverResource>> candidates = _basicVOs;
    for (const ExtraVoiceover& extra : _extraVoiceovers)
      if (extra.TagComparison.AreTagsMatching(potionTags))
        candidates.insert(candidates.end(), extra.VoiceoverResources.begin(), extra.VoiceoverResources.end());
    const auto previous = std::ranges::find(candidates, _previouslyChosenVoiceover);
    if (previous != candidates.end()) candidates.erase(previous);
    _previouslyChosenVoiceover =
        candidates.empty() ? nullptr : candidates[size_t(Random::Range(0, int(candidates.size())))];
    if (_previouslyChosenVoiceover) VoiceoverManager::Instance().Play(_previouslyChosenVoiceover);
  }

 private:
  std::vector<Handle<VoiceoverResource>> _basicVOs;  // for any potion
  std::vector<ExtraVoiceover> _extraVoiceovers;      // besides, for some
  Handle<VoiceoverResource> _previouslyChosenVoiceover;
};

class PotionAlchemyVoiceoverBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    GameEventDispatcher::AddEventHandler<AlchemyGameEvent>(this, &PotionAlchemyVoiceoverBehaviour::OnRecipe);
  }
  void OnDisabled() override {
    GameEventDispatcher::RemoveEventHandler<AlchemyGameEvent>(this, &PotionAlchemyVoiceoverBehaviour::OnRecipe);
  }

 private:
  // Said when it begins, a line would be over before the bottle is there.
  void OnRecipe(const AlchemyGameEvent& event) {
    const auto& output = event.Operation->Combination().Output;
    if (!output || output->empty() || output->front().Value().find("Potion") == std::string::npos) return;
    event.Operation->Completed.Add(this, [this](Ref<CombinationOperation> ended) {
      if (ended->Dish && _potionVoiceovers) _potionVoiceovers->PlayPotionVoiceover(*ended->Combination().Output);
    });
  }
  void Author(Authoring& authoring) { authoring.Default(_potionVoiceovers, GetComponent<PotionVoiceovers>()); }

  Ref<PotionVoiceovers> _potionVoiceovers;
};

class PotionIngredientVoiceovers : public Component {
  DESCRIBED;

 public:
  PotionIngredientVoiceovers() { _bubblyTriggerSetup.TriggerCooldown = 60; }

  void OnIngredientProcessed(Ref<IIngredientReceiver>, Ref<IIngredient> ingredient) {
    if (!_didStart) return;  // found again
    const bool isBubbly = PotionAlchemyUtilities::IsBubbly(OwnObject());
    const Handle<TagVoiceoverMapAsset>& lines = isBubbly ? _bubblyIngredientVOs : _ingredientVOs;
    const Handle<VoiceoverResource> line = lines ? lines->Find(Tag(ingredient->ID())) : nullptr;
    if (line) VoiceoverPlayer::Play(isBubbly ? _bubblyTriggerSetup : _triggerSetup, line);
  }

 protected:
  void OnStart() override { _didStart = true; }

 private:
  Handle<TagVoiceoverMapAsset> _ingredientVOs, _bubblyIngredientVOs;
  VoiceoverPlayer::TriggerSetup _triggerSetup, _bubblyTriggerSetup;
  bool _didStart = false;
};

TYPE(PotionVoiceovers::ExtraVoiceover, "Vantor.VIX.Potions.PotionVoiceovers.ExtraVoiceover") {
  type.Field("TagComparison", &PotionVoiceovers::ExtraVoiceover::TagComparison);
  type.Field("VoiceoverResources", &PotionVoiceovers::ExtraVoiceover::VoiceoverResources);
}
TYPE(PotionVoiceovers, "Vantor.VIX.Potions.PotionVoiceovers") {
  type.Base<Component>();
  type.Field("BasicVOs", &PotionVoiceovers::_basicVOs);
  type.Field("ExtraVoiceovers", &PotionVoiceovers::_extraVoiceovers);
}
TYPE(PotionAlchemyVoiceoverBehaviour, "Vantor.VIX.Potions.PotionAlchemyVoiceoverBehaviour") {
  type.Base<Component>();
  type.Field("PotionVoiceovers", &PotionAlchemyVoiceoverBehaviour::_potionVoiceovers);
  type.Authoring(&PotionAlchemyVoiceoverBehaviour::Author);
}
TYPE(PotionIngredientVoiceovers, "Vantor.VIX.Potions.PotionIngredientVoiceovers") {
  type.Base<Component>();
  type.Field("IngredientVOs", &PotionIngredientVoiceovers::_ingredientVOs);
  type.Field("BubblyIngredientVOs", &PotionIngredientVoiceovers::_bubblyIngredientVOs);
  type.Field("TriggerSetup", &PotionIngredientVoiceovers::_triggerSetup);
  type.Field("BubblyTriggerSetup", &PotionIngredientVoiceovers::_bubblyTriggerSetup);
  type.Method("OnIngredientProcessed", &PotionIngredientVoiceovers::OnIngredientProcessed);
}
