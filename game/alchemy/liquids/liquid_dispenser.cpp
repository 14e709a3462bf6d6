#include "game/alchemy/liquids/liquid_dispenser.h"

#include "authored/authoring.h"
#include "game/alchemy/liquids/liquid_dispenser_sequencer.h"
#include "object/log.h"
#include "object/type.h"

TYPE(LiquidDispenser, "Vantor.VIX.Liquids.LiquidDispenser") {
  type.Base<Component>();
  type.Field("ColorKey", &LiquidDispenser::_colorKey);
  type.Field("Vfx", &LiquidDispenser::_vfx);
  type.Field("ReceivableIngredients", &LiquidDispenser::_receivableIngredients);
  type.Field("Sequencer", &LiquidDispenser::_sequencer);
  type.Event("LiquidChanged", &LiquidDispenser::_liquidChangedEvent);
  type.Event("DispensingStarted", &LiquidDispenser::_dispensingStartedEvent);
  type.Event("DispensingStopped", &LiquidDispenser::_dispensingStoppedEvent);
  type.Method("StartDispensing", &LiquidDispenser::StartDispensing);
  type.Method("StopDispensing", &LiquidDispenser::StopDispensing);
  type.Method("UpdateDispensing", &LiquidDispenser::UpdateDispensing);
  type.Authoring(&LiquidDispenser::Author);
}

void LiquidDispenser::Author(Authoring& authoring) {
  authoring.Default(_sequencer, GetBelow<LiquidDispenserSequencer>(Inactive::Include));
}

void LiquidDispenser::OnWake() {
  if (_sequencer) {
    _sequencer->OnSequenceStarted.Add(this, &LiquidDispenser::OnSequenceStarted);
    _sequencer->OnSequenceStopped.Add(this, &LiquidDispenser::OnSequenceStopped);
  }
  if (!_data) return Log::Error("The dispenser has no data: its thing was switched on before that was there", this);
  const std::string id = _data->Get<std::string>(DataKey());
  if (id.empty()) return;
  const ::Liquid saved = ::Liquid::CreateFromIngredientId(id, _colorKey, VfxGuid());
  // It may have left the catalogue meanwhile, or have got there when taps still took carrots.
  if (saved.HasIngredient() && _receivableIngredients.AreTagsMatching(saved.Ingredient->IngredientTags()))
    ProcessIngredient(*saved.Ingredient);
}

// Several on one thing each have their own.
std::string LiquidDispenser::DataKey() const { return OwnObject().Name() + "Ingredient"; }

void LiquidDispenser::DataOutOfScope() {
  if (_data) _data->Set(DataKey(), IngredientID());
}

std::string LiquidDispenser::IngredientID() const { return HasLiquid() ? _liquid.Ingredient->ID() : std::string(); }

bool LiquidDispenser::CanProcessIngredient(const IIngredient& ingredient) const {
  return IsActiveAndEnabled() && _receivableIngredients.AreTagsMatching(ingredient.IngredientTags());
}

void LiquidDispenser::ProcessIngredient(IIngredient& ingredient) {
  _liquid = ::Liquid::CreateFromIngredient(ingredient, _colorKey, VfxGuid());
  _liquidChangedEvent(_liquid);
}

void LiquidDispenser::SetTarget(Ref<ILiquidVessel> target) {
  if (target == _target) return;
  _target = target;
  if (_sequencer) _sequencer->ChangeTarget(target);
}

bool LiquidDispenser::CanDispense() const { return IsEnabled() && HasLiquid() && _sequencer; }

void LiquidDispenser::StartDispensing() {
  if (CanDispense()) _sequencer->StartDispensingSequence(_liquid, _target);
}

void LiquidDispenser::UpdateDispensing() {
  if (CanDispense()) _sequencer->UpdateDispensingSequence(_liquid);
}

void LiquidDispenser::StopDispensing() {
  if (_sequencer) _sequencer->StopDispensingSequence();
}
