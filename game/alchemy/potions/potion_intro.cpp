// PotionAlchemyIntroAsset: two bottles are mixed: the held one flies over the other and tips, and a puff in the colour
// of what they become bursts out.
//
//   { "type": "PotionAlchemyIntroAsset", "PotionCombineAudio": "sounds/potions/cork", "Vfx": "effects/potion_puff" }
#include "audio/audio_source.h"
#include "game/alchemy/potions/potion_alchemy.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/alchemy/recipes/combination_operation.h"
#include "game/audio_video/service/audio_service.h"
#include "game/audio_video/sounds/audio_asset.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/scene/things.h"
#include "game/visuals/particles/passing_effect.h"
#include "object/type.h"

// It is shared by all bottles, and two pairs may be mixed at once: so it remembers nothing.
class PotionAlchemyIntroAsset : public CombinationSequenceAsset {
  DESCRIBED;

 public:
  Tween Activate(CombinationOperation& operation) override {
    for (const Ref<CombinableBehaviour>& thing : operation.Input())
      if (thing && IsOnSkippedAnchor(*thing)) return {};
    const std::vector<Tag>& output = *operation.Combination().Output;
    if (_potionCombineAudio) _potionCombineAudio->Play(HeardAt(operation.Position));
    if (_potionCombineBubblyAudio && !output.empty() && PotionAlchemyUtilities::IsTagBubbly(output.front()))
      _potionCombineBubblyAudio->Play(HeardAt(operation.Position));
    Sequence all;
    all.With(Ease::Flash);
    if (operation.Input().size() > 1 && operation.Input()[0] && operation.Input()[1])
      Pour(all, operation.Input()[0]->OwnObject(), operation.Input()[1]->OwnObject(), TagsOfBoth(operation));
    return all.Wait(0.5f);
  }

 private:
  static constexpr float FlightTime = 0.25f, TippingTime = 0.175f;
  // In the room, whichever way the bottles face: from the left, over to the right.
  static constexpr Vec3 MovePositionOffset{-0.3f, 0.6f, 0}, RotationTarget{0, 0, -120}, PuffOffset{0, 0.48f, 0};

  bool IsOnSkippedAnchor(const CombinableBehaviour& thing) const {
    const Ref<IAnchor> anchor = HolderOf(thing.OwnObject());
    return anchor && !_tagComparison.Tags().empty() && _tagComparison.AreTagsMatching(*anchor->Root());
  }

  static std::vector<Tag> TagsOfBoth(const CombinationOperation& operation) {
    std::vector<Tag> tags = operation.Input()[0]->Tags();
    tags.insert(tags.end(), operation.Input()[1]->Tags().begin(), operation.Input()[1]->Tags().end());
    return tags;
  }

  void Pour(Sequence& all, SceneObject& first, SceneObject& second, const std::vector<Tag>& tags) {
    const Vec3 place = second.Position();
    all.Append(Tweens::Move(first, place + MovePositionOffset, FlightTime));
    all.Insert(TippingTime, Tweens::Turn(first, RotationTarget, FlightTime, TurnMode::AddWorld));
    all.Call({this, [this, place, color = PotionAlchemyUtilities::TryGetOutputColor(tags)] {
                const Ref<SceneObject> puff = ShowPassingEffect(_vfx, place + PuffOffset);
                if (!puff || !color) return;
                for (const Ref<ParticleSystem>& particles : puff->GetAllBelow<ParticleSystem>(Inactive::Include))
                  PotionAlchemyUtilities::TintParticleSystem(*particles, *color);
              }});
  }

  Handle<AudioAsset> _potionCombineAudio, _potionCombineBubblyAudio;
  Handle<Template> _vfx;         // ends by itself
  TagComparison _tagComparison;  // of places where bottles are mixed without it
};

TYPE(PotionAlchemyIntroAsset, "Vantor.VIX.Potions.PotionAlchemyIntroAsset") {
  type.Base<CombinationSequenceAsset>();
  type.Field("PotionCombineAudio", &PotionAlchemyIntroAsset::_potionCombineAudio);
  type.Field("PotionCombineBubblyAudio", &PotionAlchemyIntroAsset::_potionCombineBubblyAudio);
  type.Field("Vfx", &PotionAlchemyIntroAsset::_vfx);
  type.Field("TagComparison", &PotionAlchemyIntroAsset::_tagComparison);
}
