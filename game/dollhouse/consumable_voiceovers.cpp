// Now and then the narrator speaks of a meal: how it was liked, if the doll has shown that, or else what it was.
#include <algorithm>

#include "game/audio_video/voiceovers/voiceover_maps.h"
#include "game/audio_video/voiceovers/voiceover_player.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/stage_characters/meals/consumable.h"
#include "object/type.h"

class ConsumableVoiceovers : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    GameEventDispatcher::AddEventHandler<ConsumableGameEvent>(this, &ConsumableVoiceovers::OnConsumed);
  }
  void OnDisabled() override {
    GameEventDispatcher::RemoveEventHandler<ConsumableGameEvent>(this, &ConsumableVoiceovers::OnConsumed);
  }

 private:
  void OnConsumed(const ConsumableGameEvent& event) {
    const IConsumable& meal = event.Consumable;
    Handle<VoiceoverResource> line;
    if (_eatingReactionVOs) line = _eatingReactionVOs->Find(meal.ChosenConsumableReaction);
    if (!line) line = LineOf(meal);
    const bool isShaken = meal.AnimationType() == ConsumableAnimationType::Shaking;
    VoiceoverPlayer::Play(isShaken ? _shakingTriggerSetup : _triggerSetup, line);
  }

  Handle<VoiceoverResource> LineOf(const IConsumable& meal) const {
    const auto tags = meal.ConsumableTags();
    switch (meal.AnimationType()) {
      case ConsumableAnimationType::Drinking: return _drinkingVOs;
      case ConsumableAnimationType::Shaking:
        if (_shakingVOs)
          for (const auto& [tag, line] : _shakingVOs->Entries())
            if (std::ranges::find(tags, tag) != tags.end()) return line;
        return nullptr;
      default: return _snackTagComparison.AreTagsMatching(tags) ? _snackVOs : _eatingVOs;
    }
  }

  Handle<VoiceoverResource> _eatingVOs, _snackVOs, _drinkingVOs;
  Handle<IntVoiceoverMapAsset> _eatingReactionVOs;  // by what the doll has shown
  Handle<TagVoiceoverMapAsset> _shakingVOs;
  VoiceoverPlayer::TriggerSetup _triggerSetup, _shakingTriggerSetup;
  TagComparison _snackTagComparison;
};

TYPE(ConsumableVoiceovers, "Vantor.VIX.Audio.ConsumableVoiceovers") {
  type.Base<Component>();
  type.Field("EatingVOs", &ConsumableVoiceovers::_eatingVOs);
  type.Field("EatingReactionVOs", &ConsumableVoiceovers::_eatingReactionVOs);
  type.Field("SnackVOs", &ConsumableVoiceovers::_snackVOs);
  type.Field("DrinkingVOs", &ConsumableVoiceovers::_drinkingVOs);
  type.Field("ShakingVOs", &ConsumableVoiceovers::_shakingVOs);
  type.Field("TriggerSetup", &ConsumableVoiceovers::_triggerSetup);
  type.Field("ShakingTriggerSetup", &ConsumableVoiceovers::_shakingTriggerSetup);
  type.Field("SnackTagComparison", &ConsumableVoiceovers::_snackTagComparison);
}
