#include "game/visuals/paint/paintable.h"

#include <algorithm>
#include <charconv>

#include "authored/authoring.h"
#include "game/core/values/colors.h"
#include "object/type.h"

TYPE(PaintableTarget, "Vantor.VIX.Painting.PaintableTarget") {
  type.Base<Component>();
  type.Field("ID", &PaintableTarget::_id);
  type.Field("Renderers", &PaintableTarget::_renderers);
  type.Method("ClearPaint", &PaintableTarget::ClearPaint);
  type.Authoring(&PaintableTarget::Author);
}
TYPE(PaintableComponent, "Vantor.VIX.Painting.PaintableComponent") { type.Base<PaintableTarget>(); }

namespace {
constexpr const char *PaintedTextureKey = "PAINTABLE_DATA_GUID_KEY", *PaintedColorKey = "PAINTABLE_DATA_COLOR_KEY";

// "#RRGGBBAA"
std::string PaintText(const Color& color) {
  const Color alpha{color.A, color.A, color.A, 1};
  return '#' + ToHex(color) + ToHex(alpha).substr(0, 2);
}
Color PaintFromText(const std::string& text) {
  if (text.size() < 7) return {0, 0, 0, 0};
  int alpha = 255;
  if (text.size() == 9) std::from_chars(text.data() + 7, text.data() + 9, alpha, 16);
  return ColorFromHex(std::string_view(text).substr(1, 6), float(alpha) / 255);
}
}  // namespace

void PaintableTarget::Author(Authoring& authoring) {
  authoring.Default(_renderers, GetAllBelow<Renderer>(Inactive::Include));
}

void PaintableTarget::SetPaint(const AssetRef<Texture>& texture, Color color) {
  const std::string id = texture.Text().value_or("");
  if (_texture.Text().value_or("") != id) _texture = texture.HasKey() ? AssetRef<Texture>(id) : AssetRef<Texture>();
  _color = color;
  SavePaint(&id, &color);
  if (!_texture || _texture.Loaded()) return Show(_texture.Loaded());
  // By then it may have been painted anew.
  _texture.Load().Completed().Add(this, [this] {
    if (const Handle<Texture> loaded = _texture.Loaded()) Show(loaded);
  });
}

void PaintableTarget::ClearPaint() {
  SavePaint(nullptr, nullptr);
  ShowAuthored();
}

void PaintableTarget::ShowAuthored() {
  _texture = {};
  for (const Ref<Renderer>& renderer : _renderers)
    if (renderer) _copies.TakeFrom(*renderer);
  _copies = {};
}

void PaintableTarget::Show(const Handle<Texture>& texture) {
  for (const Ref<Renderer>& renderer : _renderers)
    if (renderer) _copies.GiveAllTo(*renderer);
  _copies.ForEach([&](Material& own) {
    own.SetKeyword("_RETEXTURABLE_ON", true);
    own.Set("_TilingTex", texture);
    own.Set("_TilingColor", _color);
  });
}

// ---- Kept ----

void PaintableComponent::SetData(std::shared_ptr<IGenericData> data) {
  _data = std::move(data);
  if (!_data) return;
  const auto texture = _data->Get<std::string>(Key(PaintedTextureKey));
  const auto color = _data->Get<std::string>(Key(PaintedColorKey));
  if (texture.empty() && color.empty()) return;
  SetPaint(texture.empty() ? AssetRef<Texture>() : AssetRef<Texture>(texture), PaintFromText(color));
}

void PaintableComponent::SavePaint(const std::string* texture, const Color* color) {
  if (!_data) return;
  if (!texture) {
    _data->Remove(Key(PaintedTextureKey));
    return _data->Remove(Key(PaintedColorKey));
  }
  _data->Set(Key(PaintedTextureKey), *texture);
  _data->Set(Key(PaintedColorKey), PaintText(*color));
}
