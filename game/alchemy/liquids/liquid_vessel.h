#pragma once
// LiquidVessel: what a cup, a glass or a bowl holds. It keeps that with its thing, and shows it.
//
//   "LiquidVessel": { "LiquidLayerCount": 3, "OpeningMarker": "Opening" }
//
// Pouring lets the top layer rise; another liquid begins a new one on it. What is more than it was made for runs out
// below. Drinking begins at the top and ends with an empty vessel.
#include "game/alchemy/liquids/liquid.h"
#include "game/core/services/generic_data.h"
#include "game/visuals/displays/template_display.h"
#include "scene/component.h"

class Authoring;
class LiquidRenderer;

class LiquidVessel : public Component, public ILiquidVessel, public IGenericDataReceiver {
  DESCRIBED;

 public:
  static constexpr int MinimumLayerCount = 1, MaximumLayerCount = 3;
  static constexpr float FillRate = 0.75f, DrainRate = 1, OverfillRate = 0.6f;  // a second
  static constexpr float InstantFillAmount = 0.075f;                            // that a new layer begins with

  int LiquidLayerCount() const override { return _liquidLayerCount; }
  const std::vector<LiquidLayer>& Liquids() const override { return _layers; }
  Ref<SceneObject> OpeningMarker() const override;
  float FillAmount() const override { return glm::clamp(TotalFill(), 0.0f, 1.0f); }

  bool Fill(const Liquid& liquid, float amount, bool instant) override;
  bool Fill(const Liquid& liquid, bool instant) override;
  bool Drain(float amount) override;
  void Empty() override;

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override { _data = std::move(data); }
  void DataOutOfScope() override;

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDestroyed() override { _vfx.Clear(); }

 private:
  void Author(Authoring& authoring);
  float TotalFill() const;
  bool IsPlain() const;
  LiquidLayer* FlowingBelow(const Liquid& liquid);  // null: none
  void Load();
  bool Pour(float seconds);  // each of them tells whether it changed anything
  bool DrainFor(float seconds);
  bool LoseOverfill(float seconds);
  void RefreshRenderer();
  void ShowVfx(const std::string& guid) { _vfx.Show(AssetRef<Template>(guid), _openingMarker); }
  void OnVfxArrived(Ref<SceneObject> vfx);

  Ref<LiquidRenderer> _liquidRenderer;
  Ref<SceneObject> _crown;       // seen while it is full; none is fine
  std::string _plainIngredient;  // which gets no crown
  int32_t _liquidLayerCount = 1;
  Ref<SceneObject> _openingMarker;
  std::string _firstIngredient, _firstColorKey;  // what a new one is full of; none: it is empty
  Event<> _poured;                               // something flows into it
  Event<> _liquidRendererUpdateCompleted;        // once it has come to rest

  std::vector<LiquidLayer> _layers;  // the newest first; one more than it is made for while the oldest runs out
  float _pendingFillAmount = 0, _pendingDrainAmount = 0;
  bool _wasUpdatedLastFrame = false;
  TemplateDisplay _vfx;  // of the newest liquid, at the opening
  std::shared_ptr<IGenericData> _data;
};
