#pragma once
// LiquidDispenser: the part of a jug, tap or machine that holds one liquid and pours it. Whatever ingredient it gets
// becomes its liquid. How it pours is the business of its sequencer.
//
//   "Nozzle": { "components": { "LiquidDispenser": { "ColorKey": "Juice" }, "BasicLiquidDispenserSequencer": {} } }
//   "wire": [{ "on": "Lever/PointerTrigger.Pressed", "call": "Nozzle/LiquidDispenser.StartDispensing" }]
#include "assets/asset_ref.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/liquids/liquid.h"
#include "game/core/services/generic_data.h"
#include "game/scene/tags/tag_comparison.h"
#include "scene/component.h"

class Authoring;
class LiquidDispenserSequencer;
class Template;

class ILiquidDispenser {
 public:
  virtual ~ILiquidDispenser() = default;
  virtual bool HasLiquid() const = 0;
  virtual Ref<ILiquidVessel> Target() const = 0;  // what stands under it; may be none
  virtual void SetTarget(Ref<ILiquidVessel> target) = 0;
  virtual void StartDispensing() = 0;
  virtual void StopDispensing() = 0;
};

class LiquidDispenser : public Component,
                        public ILiquidDispenser,
                        public IIngredientReceiver,
                        public IGenericDataReceiver {
  DESCRIBED;

 public:
  const ::Liquid& Liquid() const { return _liquid; }
  bool HasLiquid() const override { return _liquid.HasIngredient(); }
  Ref<ILiquidVessel> Target() const override { return _target; }
  void SetTarget(Ref<ILiquidVessel> target) override;
  void StartDispensing() override;
  void StopDispensing() override;
  void UpdateDispensing();  // its liquid has changed

  std::string IngredientID() const override;
  bool CanProcessIngredient(const IIngredient& ingredient) const override;
  void ProcessIngredient(IIngredient& ingredient) override;

  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override { _data = std::move(data); }
  void DataOutOfScope() override;

 protected:
  void OnWake() override;

 private:
  void Author(Authoring& authoring);
  bool CanDispense() const;
  std::string DataKey() const;
  std::string VfxGuid() const { return _vfx.Text().value_or(""); }
  void OnSequenceStarted() { _dispensingStartedEvent(_liquid, _target); }
  void OnSequenceStopped() { _dispensingStoppedEvent(_liquid, _target); }

  std::string _colorKey;
  AssetRef<Template> _vfx;  // of its liquid
  TagComparison _receivableIngredients;
  Ref<LiquidDispenserSequencer> _sequencer;
  Event<const ::Liquid&> _liquidChangedEvent;
  Event<const ::Liquid&, Ref<ILiquidVessel>> _dispensingStartedEvent, _dispensingStoppedEvent;

  ::Liquid _liquid;
  Ref<ILiquidVessel> _target;
  std::shared_ptr<IGenericData> _data;
};
