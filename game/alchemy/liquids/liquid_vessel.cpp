#include "game/alchemy/liquids/liquid_vessel.h"

#include <algorithm>
#include <numeric>

#include "assets/template.h"
#include "authored/authoring.h"
#include "game/alchemy/ingredients/ingredient.h"
#include "game/visuals/liquid/liquid_renderer.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"

TYPE(LiquidVessel, "Vantor.VIX.Liquids.LiquidVessel") {
  type.Base<Component>();
  type.Field("LiquidRenderer", &LiquidVessel::_liquidRenderer);
  type.Field("Crown", &LiquidVessel::_crown);
  type.Field("PlainIngredient", &LiquidVessel::_plainIngredient);
  type.Field("LiquidLayerCount", &LiquidVessel::_liquidLayerCount);
  type.Field("OpeningMarker", &LiquidVessel::_openingMarker);
  type.Field("FirstIngredient", &LiquidVessel::_firstIngredient);
  type.Field("FirstColorKey", &LiquidVessel::_firstColorKey);
  type.Event("Poured", &LiquidVessel::_poured);
  type.Event("LiquidRendererUpdateCompleted", &LiquidVessel::_liquidRendererUpdateCompleted);
  type.Method("Empty", &LiquidVessel::Empty);
  type.Authoring(&LiquidVessel::Author);
}

namespace {
constexpr int SavedLayers = LiquidVessel::MaximumLayerCount;
constexpr const char* LayerCountKey = "LayerCount";
constexpr const char* IngredientKey = "Ingredient_";  // these three are followed by the layer's number, from the top
constexpr const char* LayerColorKey = "ColorKey_";
constexpr const char* FillAmountKey = "FillAmount_";
constexpr const char* VfxGuidKey = "VfxGuid";

std::string LayerKey(const char* key, int layer) { return key + std::to_string(layer); }

// What is left of an amount after a step, and how long that was.
float TakeStep(float& amount, float longest) {
  const float step = std::min(amount, longest);
  amount = glm::clamp(amount - step, 0.0f, 1.0f);
  return step;
}

bool IsSameLiquid(const Liquid& a, const Liquid& b) {
  return a.Ingredient && b.Ingredient && a.Ingredient->ID() == b.Ingredient->ID() && a.ColorKey == b.ColorKey;
}
}  // namespace

void LiquidVessel::Author(Authoring& authoring) {
  authoring.Default(_liquidRenderer, GetBelow<LiquidRenderer>(Inactive::Include));
  _liquidLayerCount = glm::clamp(_liquidLayerCount, MinimumLayerCount, MaximumLayerCount);
  if (!_openingMarker) authoring.Mistake("OpeningMarker", "a vessel needs a place where pours aim and steam rises");
}

Ref<SceneObject> LiquidVessel::OpeningMarker() const {
  if (_openingMarker) return _openingMarker;
  Log::Warning("LiquidVessel does not have OpeningMarker set and is using the default pivot transform", this);
  return OwnObject();
}

float LiquidVessel::TotalFill() const {
  return std::accumulate(_layers.begin(), _layers.end(), 0.0f,
                         [](float sum, const LiquidLayer& layer) { return sum + layer.FillAmount; });
}

bool LiquidVessel::Fill(const Liquid& liquid, bool instant) {
  return Fill(liquid, 3.0f / float(_liquidLayerCount) * 0.3333f, instant);
}

// Of two taps that run at once, each goes on with its own layer. Else every frame would begin a new one.
LiquidLayer* LiquidVessel::FlowingBelow(const Liquid& liquid) {
  constexpr float Pause = 0.1f;
  if (_layers.empty() || int(_layers.size()) > _liquidLayerCount) return nullptr;
  if (IsSameLiquid(_layers.front().Liquid, liquid)) return nullptr;
  const auto found = std::find_if(_layers.begin() + 1, _layers.end(), [&](const LiquidLayer& layer) {
    return layer.PouredAt >= 0 && Time::Now() - layer.PouredAt < Pause && IsSameLiquid(layer.Liquid, liquid);
  });
  return found == _layers.end() ? nullptr : &*found;
}

bool LiquidVessel::Fill(const Liquid& liquid, float amount, bool instant) {
  if (!liquid.HasIngredient() || _pendingDrainAmount > 0) return false;
  if (LiquidLayer* below = instant ? nullptr : FlowingBelow(liquid)) {
    below->SetFillAmount(below->FillAmount + amount);
    below->PouredAt = Time::Now();
    RefreshRenderer();
    _poured();
    return true;
  }
  if (_layers.empty()) {
    _layers.push_back({liquid});
  } else if (!IsSameLiquid(_layers.front().Liquid, liquid)) {
    const int count = int(_layers.size());
    if (count > _liquidLayerCount) return false;
    if (count == _liquidLayerCount) amount += _layers.back().FillAmount;  // which will run out
    _layers.insert(_layers.begin(), {liquid, InstantFillAmount});
  }

  if (instant) {
    _pendingFillAmount = 0;
    _layers.front().SetFillAmount(_layers.front().FillAmount + amount);
    RefreshRenderer();
  } else {
    _pendingFillAmount = glm::clamp(_pendingFillAmount + amount, 0.0f, 1.0f);
    _layers.front().PouredAt = Time::Now();
  }
  ShowVfx(liquid.VfxGuid);
  _poured();
  return true;
}

bool LiquidVessel::Drain(float amount) {
  if (_layers.empty() || _pendingFillAmount > 0) return false;
  _pendingDrainAmount = glm::clamp(_pendingDrainAmount + amount, 0.0f, 1.0f);
  _vfx.Clear();
  return true;
}

void LiquidVessel::Empty() {
  if (_layers.empty()) return;
  _layers.clear();
  _pendingFillAmount = _pendingDrainAmount = 0;
  _vfx.Clear();
  RefreshRenderer();
}

void LiquidVessel::OnUpdate() {
  if (_layers.empty()) return;
  const float seconds = Time::Delta();
  const bool hasPoured = Pour(seconds), hasDrained = DrainFor(seconds), hasOverflowed = LoseOverfill(seconds);
  if (hasPoured || hasDrained || hasOverflowed) {
    RefreshRenderer();
    _wasUpdatedLastFrame = true;
  } else if (_wasUpdatedLastFrame) {
    _wasUpdatedLastFrame = false;
    _liquidRendererUpdateCompleted();
  }
}

bool LiquidVessel::Pour(float seconds) {
  if (_pendingFillAmount <= 0 || _layers.empty()) return false;
  LiquidLayer& top = _layers.front();
  top.SetFillAmount(top.FillAmount + TakeStep(_pendingFillAmount, FillRate * seconds));
  return true;
}

bool LiquidVessel::DrainFor(float seconds) {
  if (_pendingDrainAmount <= 0 || _layers.empty()) return false;
  LiquidLayer& top = _layers.front();
  top.SetFillAmount(top.FillAmount - TakeStep(_pendingDrainAmount, DrainRate * seconds));
  if (top.FillAmount <= 0) _layers.erase(_layers.begin());
  if (_pendingDrainAmount <= 0) _layers.clear();  // nobody leaves a last drop
  if (_layers.empty()) _pendingDrainAmount = 0;
  return true;
}

bool LiquidVessel::LoseOverfill(float seconds) {
  if (TotalFill() <= 1 && int(_layers.size()) <= _liquidLayerCount) return false;
  LiquidLayer& bottom = _layers.back();
  bottom.SetFillAmount(bottom.FillAmount - OverfillRate * seconds);
  if (bottom.FillAmount <= 0) _layers.pop_back();
  return true;
}

bool LiquidVessel::IsPlain() const {
  const Ref<IIngredient> top = _layers.empty() ? nullptr : _layers.front().Liquid.Ingredient;
  return top && top->ID() == _plainIngredient;
}

void LiquidVessel::RefreshRenderer() {
  constexpr float Full = 0.6f;  // as machines fill it
  if (_crown) _crown->SetActive(TotalFill() >= Full && !IsPlain());
  if (!_liquidRenderer) return;
  LiquidRenderer& shown = *_liquidRenderer;
  const float total = TotalFill();
  shown.SetFillAmount(total);
  const auto ratio = [&](size_t layer) {
    return layer < _layers.size() && total > 0 ? _layers[layer].FillAmount / total : 0;
  };
  shown.SetMiddleLayerRatio(ratio(1));
  shown.SetBottomLayerRatio(ratio(2));
  shown.SetOverfillLayerRatio(ratio(3));
  if (_layers.size() > 0) shown.SetTopLayerColor(_layers[0].Liquid.Color());
  if (_layers.size() > 1) shown.SetMiddleLayerColor(_layers[1].Liquid.Color());
  if (_layers.size() > 2) shown.SetBottomLayerColor(_layers[2].Liquid.Color());
  if (_layers.size() > 3) shown.SetOverfillLayerColor(_layers[3].Liquid.Color());
}

void LiquidVessel::OnVfxArrived(Ref<SceneObject> vfx) {
  if (!vfx) Log::Error("Failed to instantiate liquid VFX.", this);
}

void LiquidVessel::OnWake() {
  _vfx.Arrived.Add(this, &LiquidVessel::OnVfxArrived);
  Load();
  RefreshRenderer();
}

void LiquidVessel::Load() {
  if (!_data || !_data->HasKey(LayerCountKey)) {
    if (!_firstIngredient.empty()) Fill(Liquid::CreateFromIngredientId(_firstIngredient, _firstColorKey, {}), true);
    return;
  }
  const int count = std::min(_data->Get<int32_t>(LayerCountKey), SavedLayers);
  for (int i = 0; i < count; ++i) {
    const Liquid saved = Liquid::CreateFromIngredientId(_data->Get<std::string>(LayerKey(IngredientKey, i)),
                                                        _data->Get<std::string>(LayerKey(LayerColorKey, i)), {});
    if (!saved.HasIngredient()) continue;  // it has left the catalogue
    _layers.push_back({saved});
    _layers.back().SetFillAmount(_data->Get<float>(LayerKey(FillAmountKey, i)));
  }
  if (!_layers.empty()) ShowVfx(_data->Get<std::string>(VfxGuidKey));
}

void LiquidVessel::DataOutOfScope() {
  if (!_data) return;
  _data->Set(LayerCountKey, int32_t(_layers.size()));
  for (int i = 0; i < SavedLayers; ++i) {
    const LiquidLayer layer = i < int(_layers.size()) ? _layers[i] : LiquidLayer();
    const Ref<IIngredient>& ingredient = layer.Liquid.Ingredient;
    _data->Set(LayerKey(IngredientKey, i), ingredient ? ingredient->ID() : std::string());
    _data->Set(LayerKey(FillAmountKey, i), layer.FillAmount);
    if (i < int(_layers.size())) {
      _data->Set(LayerKey(LayerColorKey, i), layer.Liquid.ColorKey);
    } else {
      _data->Remove(LayerKey(LayerColorKey, i));
    }
  }
  _data->Set(VfxGuidKey, _vfx.Reference().Text().value_or(""));
}
