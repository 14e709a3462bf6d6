/*
 * Writes a colour into private copies of its renderers' first materials, so that others who share
 * those materials keep their look, and puts the shared ones back on reset.
 */
#include "game/visuals/swaps/color_swap.h"

#include "object/type.h"

TYPE(ColorSwap::RendererData, "Vantor.Game.Visuals.ColorSwap.RendererData") {
  type.Field("Renderer", &ColorSwap::RendererData::Renderer);
  type.Field("ColorPropertyID", &ColorSwap::RendererData::ColorPropertyID);
}
TYPE(ColorSwap, "Vantor.Game.Visuals.ColorSwap") {
  type.Base<Component>();
  type.Field("RendererDatas", &ColorSwap::_rendererDatas);
  type.Field("Colors", &ColorSwap::_colors);
  type.Method("SetColorIndex", &ColorSwap::SetColorIndex);
  type.Method("SetColor", &ColorSwap::SetColor);
  type.Method("ResetColor", &ColorSwap::ResetColor);
}

void ColorSwap::SetColorIndex(int32_t index) {
  if (index >= 0 && size_t(index) < _colors.size()) SetColor(_colors[size_t(index)]);
}

void ColorSwap::SetColor(Color color) {
  // Entries without a renderer are passed over, but a renderer without a first material makes
  // GiveTo throw.
  for (const RendererData& data : _rendererDatas)
    if (data.Renderer) _copies.GiveTo(*data.Renderer).Set(data.ColorPropertyID, color);
}

void ColorSwap::ResetColor() {
  for (const RendererData& data : _rendererDatas)
    if (data.Renderer) _copies.TakeFrom(*data.Renderer);
}
