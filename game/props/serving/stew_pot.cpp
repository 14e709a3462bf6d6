// The stew pot, whose stew takes the colour of whatever falls in, and its ladle.
#include "animation/animator.h"
#include "animation/tween.h"
#include "audio/audio_source.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/segments/segment_layout.h"
#include "game/audio_video/service/audio_service.h"
#include "game/audio_video/sounds/audio_player.h"
#include "game/core/time/timer.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/props/serving/serving_data.h"
#include "game/props/serving/serving_source.h"
#include "game/scene/composites/composite_object.h"
#include "game/visuals/animators/animator_parameter.h"
#include "object/type.h"
#include "render/particles/particles.h"
#include "render/renderer.h"

// How the pot's effects look with an ingredient, where that differs from the rest.
class PotStewVFXData : public IngredientDataAsset {
  DESCRIBED;

 public:
  ParticleColor BubblingStartColor, BubblesBurstingStartColor, WaterSplashStartColor, DropColor, WaterMovingColor;
};

class PotStew : public ServingSource {
  DESCRIBED;

 public:
  static constexpr const char* StewColorKey = "StewLiquid";

 protected:
  void OnWake() override {
    ServingSource::OnWake();
    RefreshStew(0);
    _simmering.Completed.Add(this, &PotStew::OnSimmered);
    const Ref<Anchor> pot = SegmentedAnchor();
    if (!pot) return;
    pot->AttachmentAdded.Add(this, &PotStew::OnIngredientAdded);
    pot->AttachmentRemoved.Add(this, &PotStew::OnIngredientRemoved);
  }
  void OnDisabled() override { OnSimmered(); }
  void OnDestroyed() override { _recolor.Stop(); }

 private:
  static constexpr float StewColorLerpTime = 0.25f, SimmeringTime = 5;

  void OnIngredientAdded(Ref<IAnchor>, Ref<IAttachment> attachment) {
    const bool isDropped = IsDropped(*attachment);
    RefreshStew(isDropped ? StewColorLerpTime : 0);
    if (!isDropped) return;
    if (_splash) _splash->Play();
    if (_audioPlayer) _audioPlayer->PlaySequential();
    _simmering.Start();
  }
  void OnSimmered() {
    if (_audioPlayer) _audioPlayer->Stop();
  }
  void OnIngredientRemoved() { RefreshStew(StewColorLerpTime); }

  // By a finger; what was in it when the room was left is only found again.
  static bool IsDropped(const IAttachment& attachment) {
    const auto thing = attachment.Root()->GetComponent<DollhouseDragAndDroppable>();
    return thing && thing->IsMovedByFinger();
  }

  // The newest ingredient decides; without any it is water.
  void RefreshStew(float seconds) {
    const auto serving = std::dynamic_pointer_cast<const ServingData>(GetTransferData());
    const Ref<IIngredient> newest = serving && !serving->Ingredients.empty() ? serving->Ingredients.back() : nullptr;
    const Color color = newest ? newest->GetColor(StewColorKey) : _waterColor;
    _recolor.Stop();
    seconds > 0 ? void(_recolor = Tweens::Value(_color, color, seconds, {this, &PotStew::SetColor})) : SetColor(color);
    if (newest) RefreshVfx(*newest);
    if (_bubbling) newest ? _bubbling->Play() : _bubbling->Stop();
  }

  void SetColor(Color color) {
    _color = color;
    if (_liquidRenderer && !_liquidRenderer->Materials().empty())
      _liquidRenderer->OwnMaterials()[0]->Set("_Color", color);
  }

  // Food that says nothing else has effects as its stew is: drops like that, what rises from it lighter.
  void RefreshVfx(const IIngredient& ingredient) {
    const auto own = ingredient.GetData<PotStewVFXData>();
    const Ref<const PotStewVFXData> colors =
        own ? Ref<const PotStewVFXData>(own) : Ref<const PotStewVFXData>(_defaultVFXColors);
    const Color stew = ingredient.GetColor(StewColorKey);
    const auto tint = [&](const Ref<ParticleSystem>& effect, const ParticleColor PotStewVFXData::*color, float light) {
      if (effect) effect->StartColor = colors ? (*colors).*color : ParticleColor::Of(Mix(stew, {}, light));
    };
    tint(_smokeRing, &PotStewVFXData::WaterSplashStartColor, 0.45f);
    tint(_waterMoving, &PotStewVFXData::WaterMovingColor, 0.3f);
    tint(_drop, &PotStewVFXData::DropColor, 0);
    tint(_bubbling, &PotStewVFXData::BubblingStartColor, 0.3f);
    tint(_bubblesBursting, &PotStewVFXData::BubblesBurstingStartColor, 0.15f);
  }

  Ref<Renderer> _liquidRenderer;
  Handle<PotStewVFXData> _defaultVFXColors;
  Ref<ParticleSystem> _splash, _smokeRing, _waterMoving, _drop, _bubbling, _bubblesBursting;
  Ref<AudioPlayer> _audioPlayer;  // heard for a while after something has fallen in
  AutoTimer _simmering{this, SimmeringTime};
  Color _waterColor, _color;
  Tween _recolor;
};

class Ladle : public SpawnedServer, public IServingTool {
  DESCRIBED;

 public:
  void Play() override {
    if (_ladleAnimator) _ladleAnimator->SetBool(_animationTrigger, true);
    if (_drip) _drip->Play();
    if (_audioAsset) _audioAsset->Play(HeardAt(OwnObject()));
  }
  void Stop() override {
    if (_ladleAnimator) _ladleAnimator->SetBool(_animationTrigger, false);
    if (_drip) _drip->Stop();
    if (_audioAsset) _audioAsset->Stop();
  }

 protected:
  // It shows what it was dipped into.
  void OnWake() override {
    SpawnedServer::OnWake();
    const auto serving = std::dynamic_pointer_cast<const ServingData>(GetTransferData());
    if (!serving || serving->Ingredients.empty()) return;
    const Color color = serving->Ingredients.back()->GetColor(PotStew::StewColorKey);
    if (_liquidRenderer) {
      _liquidRenderer->SetEnabled(true);
      _liquidRenderer->OwnMaterials()[0]->Set("_Color", color);
    }
    if (_drip)
      for (const Ref<ParticleSystem>& drip : _drip->GetAllBelow<ParticleSystem>(Inactive::Include))
        drip->StartColor = ParticleColor::Of(color);
    if (!_segmentLayout) return;
    for (const Ref<IIngredient>& ingredient : serving->Ingredients)
      if (const auto piece = ingredient->GetData<ChunkIngredientData>())
        _segmentLayout->AssignAsset(piece->GetChunkAsset(_segmentIngredientTag));
  }
  Ref<SceneObject> VfxPlace() const override {
    return _liquidRenderer ? _liquidRenderer->OwnObject() : SpawnedServer::VfxPlace();
  }

 private:
  Ref<Animator> _ladleAnimator;
  AnimatorParameter _animationTrigger;  // a bool, on while it serves
  Ref<ParticleSystem> _drip;            // with those below it
  Handle<AudioAsset> _audioAsset;
  Ref<Renderer> _liquidRenderer;  // off as long as it is empty
  Ref<SegmentLayout> _segmentLayout;
  Tag _segmentIngredientTag;
};

TYPE(PotStewVFXData, "Vantor.VIX.Content.PotStew.PotStewVFXData") {
  type.Base<IngredientDataAsset>();
  type.Field("BubblingStartColor", &PotStewVFXData::BubblingStartColor);
  type.Field("BubblesBurstingStartColor", &PotStewVFXData::BubblesBurstingStartColor);
  type.Field("WaterSplashStartColor", &PotStewVFXData::WaterSplashStartColor);
  type.Field("DropColor", &PotStewVFXData::DropColor);
  type.Field("WaterMovingColor", &PotStewVFXData::WaterMovingColor);
}
TYPE(PotStew, "Vantor.VIX.Content.PotStew.PotStew") {
  type.Base<ServingSource>();
  type.Field("LiquidRenderer", &PotStew::_liquidRenderer);
  type.Field("WaterColor", &PotStew::_waterColor);
  type.Field("DefaultVFXColors", &PotStew::_defaultVFXColors);
  type.Field("Splash", &PotStew::_splash);
  type.Field("SmokeRing", &PotStew::_smokeRing);
  type.Field("WaterMoving", &PotStew::_waterMoving);
  type.Field("Drop", &PotStew::_drop);
  type.Field("Bubbling", &PotStew::_bubbling);
  type.Field("BubblesBursting", &PotStew::_bubblesBursting);
  type.Field("AudioPlayer", &PotStew::_audioPlayer);
}
TYPE(Ladle, "Vantor.VIX.Content.PotStew.Ladle") {
  type.Base<SpawnedServer>();
  type.Field("LadleAnimator", &Ladle::_ladleAnimator);
  type.Field("AnimationTrigger", &Ladle::_animationTrigger);
  type.Field("Drip", &Ladle::_drip);
  type.Field("AudioAsset", &Ladle::_audioAsset);
  type.Field("LiquidRenderer", &Ladle::_liquidRenderer);
  type.Field("SegmentLayout", &Ladle::_segmentLayout);
  type.Field("SegmentIngredientTag", &Ladle::_segmentIngredientTag);
}
