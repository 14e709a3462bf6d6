#include "game/visuals/paint/paintable.h"

#include <algorithm>

#include "authored/authoring.h"
#include "game/core/services/core_services.h"
#include "game/core/values/colors.h"
#include "game/persistence/saves/save_manager.h"
#include "game/scene/registry/registry_service.h"
#include "game/scene/tags/scene_object_tags.h"
#include "object/log.h"
#include "object/type.h"

TYPE(PaintableTarget, "Vantor.VIX.Painting.PaintableTarget") {
  type.Base<Component>();
  type.Field("ID", &PaintableTarget::_id);
  type.Field("SceneObjectTags", &PaintableTarget::_sceneObjectTags);
  type.Field("Renderers", &PaintableTarget::_renderers);
  type.Field("UseRegistryService", &PaintableTarget::_useRegistryService);
  type.Field("RegistryKeys", &PaintableTarget::_registryKeys);
  type.Field("Slots", &PaintableTarget::_slots);
  type.Field("Coat", &PaintableTarget::_coat);
  type.Method("ClearPaint", &PaintableTarget::ClearPaint);
  type.Authoring(&PaintableTarget::Author);
}
TYPE(PaintableComponent, "Vantor.VIX.Painting.PaintableComponent") { type.Base<PaintableTarget>(); }
TYPE(SavablePaintableComponent, "Vantor.VIX.Painting.SavablePaintableComponent") {
  type.Base<PaintableTarget>();
  type.Field("PaintableID", &SavablePaintableComponent::_paintableID);
}
TYPE(PaintableDelegateComponent, "Vantor.VIX.Painting.PaintableDelegateComponent") {
  type.Base<Component>();
  type.Field("PaintableComponent", &PaintableDelegateComponent::_paintableComponent);
  type.Authoring(&PaintableDelegateComponent::Author);
}

namespace {
constexpr const char *PaintedTextureKey = "PAINTABLE_DATA_GUID_KEY", *PaintedColorKey = "PAINTABLE_DATA_COLOR_KEY";
constexpr float PreviewSeconds = 0.3f;

bool IsZero(Color color) { return color == Color{0, 0, 0, 0}; }

// What tells a colour from grey.
float GreyOf(Color color) { return (color.R + color.G + color.B) / 3; }
Vec3 HueOf(Color color) { return Vec3(color.R, color.G, color.B) - GreyOf(color); }
// So that the shader finds by two products how much of the coat is in a colour, and whether anything else is.
void SetCoat(Material& material, Color coat) {
  if (IsZero(coat)) return;
  if (coat == Color()) return material.SetKeyword("_BARE_ON", true);
  const Vec3 hue = HueOf(coat);
  material.SetKeyword("_COAT_ON", true);
  material.Set("_CoatPart", Vec4(hue / glm::dot(hue, hue), GreyOf(coat)));
  material.Set("_CoatAcross", Vec4(glm::normalize(glm::cross(hue, Vec3(1))), 0));
  // A wall's pattern is too large for a chair.
  for (const char* pattern : {"_TilingTex", "_PreviewTex"}) material.SetTiling(pattern, Vec2(2), {});
}

// "#RRGGBBAA", or without alpha
std::string PaintText(const Color& color, bool withAlpha) {
  const auto [r, g, b, a] = ToColor32(color);
  std::string text = "#";
  for (const int byte : {r, g, b, a})
    for (const int digit : {byte / 16, byte % 16}) text += "0123456789ABCDEF"[digit];
  if (!withAlpha) text.resize(7);
  return text;
}
std::optional<Color> PaintFromText(std::string_view text) {
  if (text.empty()) return Color{0, 0, 0, 0};
  if ((text.size() != 7 && text.size() != 9) || text[0] != '#' ||
      !std::ranges::all_of(text.substr(1), [](unsigned char digit) { return std::isxdigit(digit); }))
    return {};
  const float alpha = text.size() == 9 ? ColorFromHex("0000" + std::string(text.substr(7))).B : 1;
  return ColorFromHex(text.substr(1, 6), alpha);
}
}  // namespace

void PaintableTarget::Author(Authoring& authoring) {
  authoring.Default(_sceneObjectTags, GetAbove<SceneObjectTags>());
  const Ref<SceneObject> model = OwnObject().Find("Model");
  authoring.Default(_renderers, (model ? *model : OwnObject()).GetAllBelow<Renderer>(Inactive::Include));
  if (!IsZero(_coat) && _coat != Color() && glm::length(HueOf(_coat)) < 0.03f)
    authoring.Mistake("Coat", "a grey one cannot be told from shadows: write #FFFFFF if paint may cover all");
}

std::span<const Tag> PaintableTarget::Tags() const {
  return _sceneObjectTags ? std::span<const Tag>(_sceneObjectTags->Tags()) : std::span<const Tag>();
}

Ref<PaintableTarget> PaintableTarget::RootPaintable() { return this; }

// ---- Paint ----

void PaintableTarget::SetPaint(const AssetRef<Texture>& texture, Color color) {
  const std::string id = texture.Text().value_or("");
  SavePaint(&id, &color);
  Wear(id, color);
}

void PaintableTarget::Wear(const std::string& texture, Color color) {
  if (_texture.Text().value_or("") != texture)
    _texture = texture.empty() ? AssetRef<Texture>() : AssetRef<Texture>(texture);
  const auto show = [this, color](const Handle<Texture>& pattern) {
    _applied = Layer{pattern, color};
    ClearPreview();
  };
  if (!_texture || _texture.Loaded()) return show(_texture.Loaded());
  _texture.Load().Completed().Add(this, [this, show, wanted = _texture] {
    if (!_texture.IsSame(wanted)) return;  // painted anew by now
    if (const Handle<Texture> pattern = _texture.Loaded()) return show(pattern);
    Log::Warning("There is no such pattern: " + *wanted.Text(), this);
    ClearPreview();
  });
}

void PaintableTarget::ClearPaint() {
  SavePaint(nullptr, nullptr);
  _texture = {};
  _applied.reset();
  ClearPreview();
}

void PaintableTarget::Restore(const std::string& texture, const std::string& color) {
  if (texture.empty() && color.empty()) return;
  const std::optional<Color> read = PaintFromText(color);
  if (!read || (!texture.empty() && !AssetRef<Texture>(texture).HasKey()))
    return Log::Warning("There is no such paint: " + color + ' ' + texture, this);
  Wear(texture, *read);
}

// ---- Preview ----

void PaintableTarget::PreviewPaint(const Handle<Texture>& texture, Color color) {
  _isClearing = !texture && IsZero(color);
  if (_isClearing && !_applied) return ClearPreview();
  _preview = _isClearing ? _applied : Layer{texture, color};
  ShowLayers();
  const float from = _isClearing ? 1 : 0;
  ShowPreview(from);
  _fade.Stop();
  _fade = Tweens::Value(from, 1 - from, PreviewSeconds, {this, &PaintableTarget::ShowPreview});
}

void PaintableTarget::ClearPreview() {
  _fade.Stop();
  _preview.reset();
  _isClearing = false;
  ShowLayers();
}

void PaintableTarget::ShowPreview(float alpha) {
  Color tint = _preview->Tint;
  tint.A = alpha;
  _copies.ForEach([&](Material& own) { own.Set("_PreviewColor", tint); });
}

void PaintableTarget::ShowLayers() {
  const bool isPainted = _applied && !_isClearing;
  for (const Ref<Renderer>& renderer : _renderers) {
    if (!renderer) continue;
    if (isPainted || _preview)
      _copies.GiveAllTo(*renderer, [this](const Material& material) { return TakesPaint(material); });
    else
      _copies.TakeFrom(*renderer);
  }
  if (!isPainted && !_preview) {
    _copies = {};
    return;
  }
  if (_renderers.empty()) Log::Error("No renderers set for the IPaintable " + OwnObject().Name() + ".", this);
  _copies.ForEach([&](Material& own) {
    own.SetKeyword("_RETEXTURABLE_ON", true);
    own.Set("_TilingTex", isPainted ? _applied->Pattern : Handle<Texture>());
    own.Set("_TilingColor", isPainted ? _applied->Tint : Color{1, 1, 1, 0});
    own.SetKeyword("_PREVIEW_ON", bool(_preview));
    own.Set("_PreviewTex", _preview ? _preview->Pattern : Handle<Texture>());
    SetCoat(own, _coat);
  });
}

bool PaintableTarget::TakesPaint(const Material& material) const {
  return material.Has("_TilingColor") && (_slots.empty() || std::ranges::find(_slots, material.Name()) != _slots.end());
}

void PaintableTarget::OnStart() {
  const auto registry = _useRegistryService ? CoreServices::Get<IRegistryService>() : nullptr;
  if (!registry) return;
  for (const std::string& key : _registryKeys)
    if (const auto renderer = key.empty() ? nullptr : registry->Get<Renderer>(key)) _renderers.push_back(renderer);
  if (_applied) ShowLayers();
}

void PaintableTarget::OnDestroyed() {
  _applied.reset();
  ClearPreview();
}

// ---- Kept ----

void PaintableComponent::SetData(std::shared_ptr<IGenericData> data) {
  _data = std::move(data);
  if (_data) Restore(_data->Get<std::string>(Key(PaintedTextureKey)), _data->Get<std::string>(Key(PaintedColorKey)));
}

void PaintableComponent::SavePaint(const std::string* texture, const Color* color) {
  if (!_data) return;
  if (!texture) {
    _data->Remove(Key(PaintedTextureKey));
    return _data->Remove(Key(PaintedColorKey));
  }
  _data->Set(Key(PaintedTextureKey), *texture);
  _data->Set(Key(PaintedColorKey), PaintText(*color, true));
}

void SavablePaintableComponent::OnWake() {
  SaveManager& saves = SaveManager::Instance();
  Restore(saves.Load(TextureKey(), ""), saves.Load(ColorKey(), ""));
}

void SavablePaintableComponent::SavePaint(const std::string* texture, const Color* color) {
  if (SaveManager::IsInstanceNull()) return;
  SaveManager::Instance().Save(TextureKey(), texture ? std::string_view(*texture) : std::string_view());
  SaveManager::Instance().Save(ColorKey(), color ? PaintText(*color, false) : std::string());
}

// ---- Another collider ----

void PaintableDelegateComponent::Author(Authoring& authoring) {
  authoring.Default(_paintableComponent, GetAbove<PaintableTarget>());
}

std::span<const Tag> PaintableDelegateComponent::Tags() const {
  return _paintableComponent ? _paintableComponent->Tags() : std::span<const Tag>();
}
void PaintableDelegateComponent::ClearPaint() {
  if (_paintableComponent) _paintableComponent->ClearPaint();
}
void PaintableDelegateComponent::ClearPreview() {
  if (_paintableComponent) _paintableComponent->ClearPreview();
}
void PaintableDelegateComponent::PreviewPaint(const Handle<Texture>& texture, Color color) {
  if (_paintableComponent) _paintableComponent->PreviewPaint(texture, color);
}
void PaintableDelegateComponent::SetPaint(const AssetRef<Texture>& texture, Color color) {
  if (_paintableComponent) _paintableComponent->SetPaint(texture, color);
}
