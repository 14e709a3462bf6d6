#include "audio/filters.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "audio/filter_order.h"
#include "object/type.h"

TYPE(LowPassFilter, "Vantor.Engine.LowPassFilter") {
  type.Base<Component>();
  type.Field("Cutoff", &LowPassFilter::Cutoff);
  type.Field("Resonance", &LowPassFilter::Resonance);
}
TYPE(AudioFilterSlot, "Vantor.Engine.AudioFilterSlot") { type.Base<Component>(); }

constexpr float OpenCutoff = 22000;

FilterOrder FilterOrder::Of(const SceneObject& object) {
  FilterOrder order;
  const Ref<LowPassFilter> low = object.GetComponent<LowPassFilter>();
  if (low && low->IsEnabled() && low->Cutoff < OpenCutoff) {
    order.HasLowPass = true;
    order.Cutoff = std::max(low->Cutoff, 10.0f);
    order.Resonance = Within(low->Resonance, 1, 10);
  }
  const Ref<AudioFilterSlot> slot = object.GetComponent<AudioFilterSlot>();
  if (slot && slot->IsEnabled()) order.Custom = slot->Filter;
  return order;
}

// Two poles; resonance 1 is the flattest, more lifts what lies at the cutoff.
static void LowPass(FilterState& state, float cutoff, float resonance) {
  const float turn = 2 * std::numbers::pi_v<float> * cutoff / SoundRate;
  const float width = std::sin(turn) / (std::numbers::sqrt2_v<float> * resonance);
  const float scale = 1 / (1 + width);
  const float b1 = (1 - std::cos(turn)) * scale, b0 = b1 / 2;
  const float a1 = -2 * std::cos(turn) * scale, a2 = (1 - width) * scale;
  for (size_t side = 0; side < 2; ++side) {
    auto [first, second] = state.Memory[side];
    for (size_t i = side; i < state.Block.size(); i += 2) {
      const float in = state.Block[i], out = b0 * in + first;
      first = b1 * in - a1 * out + second;
      second = b0 * in - a2 * out;
      state.Block[i] = out;
    }
    state.Memory[side] = {first, second};
  }
}

void FilterOrder::Apply() const {
  if (HasLowPass) LowPass(*State, Cutoff, Resonance);
  if (Custom) Custom->Process(State->Block);
}
