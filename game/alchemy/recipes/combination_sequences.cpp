// What is seen and heard of a recipe: food flies together, and a puff covers the change.
//
//   { "type": "IntroSequenceAsset", "Duration": 0.15, "AudioAsset": "sounds/kitchen/plop" }
//   { "type": "OutroSequenceAsset", "ParticleSystem": "effects/flour_puff", "AudioAsset": "sounds/kitchen/ding" }
#include <algorithm>

#include "assets/template.h"
#include "audio/audio_source.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/alchemy/recipes/combination_operation.h"
#include "game/audio_video/service/audio_service.h"
#include "game/audio_video/sounds/audio_asset.h"
#include "game/visuals/particles/passing_effect.h"
#include "game/visuals/tweens/landing.h"
#include "object/type.h"

class IntroSequenceAsset : public CombinationSequenceAsset {
  DESCRIBED;

 public:
  Tween Activate(CombinationOperation& operation) override {
    if (_audioAsset) _audioAsset->Play(HeardAt(operation.Position));
    Sequence all;
    for (const Ref<CombinableBehaviour>& thing : operation.Input())
      if (thing && thing->IsDestructable()) {
        Join(all, *thing, operation);
        const auto landing = _blows > 0 ? thing->GetComponent<Landing>() : nullptr;
        if (landing) landing->Yield(_blows, _duration);
      }
    return all;
  }

 protected:
  virtual void Join(Sequence& all, const CombinableBehaviour& thing, const CombinationOperation& operation) const {
    all.Join(Tweens::Move(thing.OwnObject(), operation.Position, _duration).With(_positionEase));
  }

  Handle<AudioAsset> _audioAsset;
  float _duration = 0.15f;  // seconds
  int32_t _blows = 0;       // that the food feels meanwhile
  Ease _positionEase = Ease::Flash;
};

// Things of some kinds also turn, shrink, or end beside the place.
class TransformingIntroSequenceAsset : public IntroSequenceAsset {
  DESCRIBED;

 public:
  struct TagTransformationPairing {
    Tag ObjectTag;                       // of the thing
    std::vector<Tag> RequiredOtherTags;  // that the others must bear, each of them at least one
    Vec3 PositionOffset, RotationFactor;
    Ease RotationEase = Ease::Default;
    Vec3 ScaleFactor{1, 1, 1};
    Ease ScaleEase = Ease::Default;

    bool AppliesTo(const CombinableBehaviour& thing, const CombinationOperation& operation) const {
      const auto bears = [](const CombinableBehaviour& one, const Tag& tag) {
        return std::ranges::find(one.Tags(), tag) != one.Tags().end();
      };
      const auto othersBear = [&](const Tag& tag) {
        return std::ranges::any_of(operation.Input(), [&](const Ref<CombinableBehaviour>& other) {
          return other && other.Get() != &thing && bears(*other, tag);
        });
      };
      return bears(thing, ObjectTag) &&
             (operation.Input().size() < 2 || std::ranges::all_of(RequiredOtherTags, othersBear));
    }
  };

 protected:
  void Join(Sequence& all, const CombinableBehaviour& thing, const CombinationOperation& operation) const override {
    SceneObject& object = thing.OwnObject();
    Vec3 target = operation.Position;
    for (const TagTransformationPairing& pairing : _tagTransformationPairings) {
      if (!pairing.AppliesTo(thing, operation)) continue;
      target += pairing.PositionOffset;
      if (pairing.RotationFactor != Vec3())
        all.Join(Tweens::Turn(object, pairing.RotationFactor, _duration).With(pairing.RotationEase));
      if (pairing.ScaleFactor != Vec3(1))
        all.Join(Tweens::Scale(object, pairing.ScaleFactor, _duration).With(pairing.ScaleEase));
    }
    all.Join(Tweens::Move(object, target, _duration).With(_positionEase));
  }

 private:
  std::vector<TagTransformationPairing> _tagTransformationPairings;
};

class OutroSequenceAsset : public CombinationSequenceAsset {
  DESCRIBED;

 public:
  Tween Activate(CombinationOperation& operation) override {
    if (_audioAsset) _audioAsset->Play(HeardAt(operation.Position));
    if (!_particleSystem) return {};
    ShowPassingEffect(_particleSystem, operation.Position, operation.Rotation);
    return Sequence().Wait(_coveringTime);
  }

 private:
  Handle<AudioAsset> _audioAsset;
  Handle<Template> _particleSystem;  // plays by itself, and ends
  float _coveringTime = 0.1f;        // seconds until nobody sees through it
};

TYPE(IntroSequenceAsset, "Vantor.Alchemy.Assets.IntroSequenceAsset") {
  type.Base<CombinationSequenceAsset>();
  type.Field("AudioAsset", &IntroSequenceAsset::_audioAsset);
  type.Field("Duration", &IntroSequenceAsset::_duration).NonNegative();
  type.Field("Blows", &IntroSequenceAsset::_blows).NonNegative();
  type.Field("PositionEase", &IntroSequenceAsset::_positionEase);
}
TYPE(TransformingIntroSequenceAsset::TagTransformationPairing, "Vantor.VIX.Alchemy.TagTransformationPairing") {
  using Pairing = TransformingIntroSequenceAsset::TagTransformationPairing;
  type.Field("ObjectTag", &Pairing::ObjectTag);
  type.Field("RequiredOtherTags", &Pairing::RequiredOtherTags);
  type.Field("PositionOffset", &Pairing::PositionOffset);
  type.Field("RotationFactor", &Pairing::RotationFactor);
  type.Field("RotationEase", &Pairing::RotationEase);
  type.Field("ScaleFactor", &Pairing::ScaleFactor);
  type.Field("ScaleEase", &Pairing::ScaleEase);
}
TYPE(TransformingIntroSequenceAsset, "Vantor.VIX.Alchemy.TransformingIntroSequenceAsset") {
  type.Base<IntroSequenceAsset>();
  type.Field("TagTransformationPairings", &TransformingIntroSequenceAsset::_tagTransformationPairings);
}
TYPE(OutroSequenceAsset, "Vantor.Alchemy.Assets.OutroSequenceAsset") {
  type.Base<CombinationSequenceAsset>();
  type.Field("AudioAsset", &OutroSequenceAsset::_audioAsset);
  type.Field("ParticleSystem", &OutroSequenceAsset::_particleSystem);
  type.Field("CoveringTime", &OutroSequenceAsset::_coveringTime).NonNegative();
}
