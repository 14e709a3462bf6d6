#include "game/designer/rendering/garment_builder.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "game/designer/rendering/cloth_places.h"
#include "object/error.h"
#include "object/type.h"
#include "physics/collider.h"
#include "physics/posed_mesh.h"
#include "render/command_list.h"
#include "render/quality.h"
#include "render/renderer.h"

TYPE(ClothingDesignerClothingBuilder, "Vantor.VIX.ClothingDesigner.ClothingDesignerClothingBuilder") {
  type.Base<Component>();
}

namespace {
constexpr float SameColor = 9.99999944e-11f;  // the most that squared differences sum up to

bool AreEqual(const Color& a, const Color& b) {
  const Vec4 apart(a.R - b.R, a.G - b.G, a.B - b.B, a.A - b.A);
  return glm::dot(apart, apart) < SameColor;
}

std::string Numbered(const char* name, size_t index) { return name + std::to_string(index); }

// Lies where its texture coordinates say, whatever camera there is.
void Flatten(Material& material) {
  material.SetKeyword("_UNWRAP_ENABLED", true);
  material.Set("_Cull", 0);
  material.Set("_ZWrite", 0);
}

void PutPattern(Material& cloth, const ClothingDesignerPattern& pattern,
                const ClothingDesignerPatternSettings& settings) {
  cloth.SetKeyword("_PATTERN_ENABLED", bool(pattern.Texture));
  cloth.Set("_Pattern", pattern.Texture ? 1 : 0);
  cloth.Set("_PatternRotation", settings.Rotation);
  cloth.Set("_PatternTex", pattern.Texture);
  cloth.SetTiling("_PatternTex", pattern.Scale * settings.TextureScale * pattern.Tiling, settings.TextureOffset);
  cloth.Set("_PatternCenter", Vec4(settings.CenterPoint, 0, 0));
  for (size_t i = 0; i < pattern.Colors.size(); ++i) cloth.Set(Numbered("_PatternColor", i), pattern.Colors[i]);
}

// A part of the texture.
Handle<Mesh> Patch(Vec2 low, Vec2 high) {
  Handle<Mesh> patch = MakeAsset<Mesh>("Patch");
  patch->SetVertices(FullScreenQuad()->Vertices());
  patch->SetUvs(0, {low, {high.x, low.y}, {low.x, high.y}, high});
  patch->SetIndices(0, {0, 2, 1, 1, 2, 3});
  return patch;
}
// What a sticker takes, however it is turned.
Handle<Mesh> PatchFor(const ClothingDesignerDecalSettings& settings) {
  const float turn = glm::radians(settings.Rotation);
  const Vec2 half = (std::abs(std::cos(turn)) + std::abs(std::sin(turn))) * 0.5f / settings.TextureScale;
  return Patch(settings.Position - half, settings.Position + half);
}
}  // namespace

void ClothingDesignerClothingBuilder::SetTemplate(Handle<ClothingDesignerTemplate> cut) {
  _template = std::move(cut);
  _colors = _template ? _template->Colors : std::vector<Color>();
  _decalCapacity = _template ? int(_template->DecalSettings.size()) : 0;
  _decals.clear();
  _patterns.clear();
  _isChanged = true;
}

void ClothingDesignerClothingBuilder::NeedSlot(int index, int count) const {
  if (index < 0 || index >= count) throw RangeError("index");
}

Color ClothingDesignerClothingBuilder::GetColor(int index) const {
  NeedSlot(index, int(_colors.size()));
  return _colors[size_t(index)];
}

bool ClothingDesignerClothingBuilder::IsDefaultColor(int index) const {
  return index >= 0 && size_t(index) < _colors.size() &&
         AreEqual(_colors[size_t(index)], _template->Colors[size_t(index)]);
}

bool ClothingDesignerClothingBuilder::HasNonDefaultColor() const {
  for (int i = 0; i < int(_colors.size()); ++i)
    if (!IsDefaultColor(i)) return true;
  return false;
}

void ClothingDesignerClothingBuilder::SetColor(int index, Color color) {
  NeedSlot(index, int(_colors.size()));
  _colors[size_t(index)] = color;
  _isChanged = true;
  ColorChanged(*this, index);
}

void ClothingDesignerClothingBuilder::SetDefaultColor(int index) {
  NeedSlot(index, int(_colors.size()));
  SetColor(index, _template->Colors[size_t(index)]);
}

const ClothingDesignerDecal* ClothingDesignerClothingBuilder::TryGetDecal(int index) const {
  const auto found = _decals.find(index);
  return found == _decals.end() ? nullptr : &found->second;
}

bool ClothingDesignerClothingBuilder::IsDefaultDecal(int index) const {
  const ClothingDesignerDecal* decal = TryGetDecal(index);
  return !decal || IsEmptyChoice(decal->ID);
}

void ClothingDesignerClothingBuilder::SetDecal(int index, std::optional<ClothingDesignerDecal> decal) {
  NeedSlot(index, DecalCapacity());
  if (decal) {
    _decals[index] = std::move(*decal);
  } else {
    _decals.erase(index);
  }
  _isChanged = true;
  DecalChanged(*this, index);
}

const ClothingDesignerPattern* ClothingDesignerClothingBuilder::TryGetPattern(int index) const {
  const auto found = _patterns.find(index);
  return found == _patterns.end() ? nullptr : &found->second;
}

void ClothingDesignerClothingBuilder::SetPattern(int index, std::optional<ClothingDesignerPattern> pattern) {
  NeedSlot(index, _template ? int(_template->PatternSettings.size()) : 0);
  if (!pattern) pattern = ClothingDesignerPattern{.ID = "TextilePattern_Empty"};
  _patterns[index] = std::move(*pattern);
  _isChanged = true;
  PatternChanged(*this, index);
}

// First the dyes, also between the pieces of cloth, so that no seam shows another colour; then the stickers.
void ClothingDesignerClothingBuilder::Draw() {
  _isChanged = false;
  CommandList list;
  list.SetTarget(_texture);
  list.Clear(Color{0, 0, 0, 0});
  if (_template) {
    const Handle<Material> cloth = _template->ClothIn(_colors);
    Flatten(*cloth);
    for (const auto& [index, pattern] : _patterns)
      PutPattern(*cloth, pattern, _template->PatternSettings[size_t(index)]);
    list.Draw(Patch({0, 0}, {1, _usedHeight}), Mat4(1), cloth);
  }
  for (const auto& [index, decal] : _decals) {
    const ClothingDesignerDecalSettings& settings = _template->DecalSettings[size_t(index)];
    const Handle<Material> sticker = decal.MaterialAt(settings);
    if (!sticker) continue;
    Flatten(*sticker);
    list.Draw(PatchFor(settings), Mat4(1), sticker);
  }
  list.Run();
}

void ClothingDesignerClothingBuilder::OnLateUpdate() {
  if (_texture && _isChanged) Draw();
}

Handle<RenderTexture> ClothingDesignerClothingBuilder::GetRenderTexture() {
  if (!_texture) {
    const int size = Quality::HasGraphicsChip() ? 2048 : 1024;
    _texture = RenderTexture::Make({.Width = size, .Height = size, .Mips = true});
  }
  if (_isChanged) Draw();
  return _texture;
}

Picture ClothingDesignerClothingBuilder::ExportDiffuseMap() {
  const Handle<RenderTexture> small = RenderTexture::Temporary({.Width = ExportedSize, .Height = ExportedSize});
  CommandList list;
  list.Blit(GetRenderTexture(), small);
  list.Run();
  return small->Pixels();
}

void ClothingDesignerClothingBuilder::Follow(Ref<SkinnedMeshRenderer> garment) {
  _garment = garment;
  if (!_collider) _collider = OwnObject().AddComponent<MeshCollider>();
  _collider->Follow(garment);
  if (!garment || !garment->GetMesh()) return;
  OwnObject().SetLayer(garment->OwnObject().Layer());  // who sees the garment can touch it
  float highest = 0;
  for (const Vec2& uv : garment->GetMesh()->Uvs(0)) highest = std::max(highest, uv.y);
  _usedHeight = std::min(highest + 0.03f, 1.0f);  // with a margin for small sizes of the texture
  _isChanged = true;
}

void ClothingDesignerClothingBuilder::LeaveOutBelow(const Mesh& tail) {
  const Mesh* cloth = _garment ? _garment->GetMesh().Get() : nullptr;
  const Handle<Mesh> atRest = MakeAsset<Mesh>("Tail");  // without bones, which would hold it somewhere else
  atRest->SetVertices(tail.Vertices());
  atRest->SetIndices(0, tail.Indices(0));
  PosedMesh hiding(*atRest);
  hiding.Place({});
  // If two of five points are, too little of it is left to see.
  const auto isHidden = [&](int index) {
    const ClothingDesignerDecalSettings& sticker = _template->DecalSettings[size_t(index)];
    const auto middle = ClothPlace::Find(*cloth, sticker.Position);
    if (!middle) return false;
    const Vec3 away = middle->AtRest(*cloth, 1) - middle->AtRest(*cloth);
    const Vec3 way = glm::normalize(Vec3(away.x, 0, away.z));  // the camera stands about as high as dolls do
    int hidden = 0;
    for (const Vec2& beside : {Vec2(0), Vec2(1, 0), Vec2(-1, 0), Vec2(0, 1), Vec2(0, -1)})
      if (const auto spot = ClothPlace::Find(*cloth, sticker.Position + 0.25f * beside / sticker.TextureScale))
        hidden += hiding.Meet({spot->AtRest(*cloth), way, 1}, nullptr).has_value();
    return hidden > 1;
  };
  while (cloth && _decalCapacity > 0 && IsDefaultDecal(_decalCapacity - 1) && isHidden(_decalCapacity - 1))
    --_decalCapacity;
}

RayHit ClothingDesignerClothingBuilder::Touch(const Ray& finger) const {
  return _garment && _collider ? _collider->Raycast(finger) : RayHit();
}

int ClothingDesignerClothingBuilder::ColorSlotAt(Vec2 uv) const {
  if (_colors.empty() || !_template->SplatMap) return -1;
  const Color key = _template->SplatMap->Sample(uv);
  const std::array<float, 3> channels{key.R, key.G, key.B};
  const auto strongest = std::ranges::max_element(channels);
  const int slot = *strongest < 0.5f ? 0 : 1 + int(strongest - channels.begin());
  return slot < int(_colors.size()) ? slot : -1;
}

int ClothingDesignerClothingBuilder::DecalSlotAt(Vec2 uv) const {
  const Mesh* cloth = _garment ? _garment->GetMesh().Get() : nullptr;
  const std::optional<ClothPlace> touched = cloth ? ClothPlace::Find(*cloth, uv) : std::nullopt;
  if (!touched) return -1;
  int nearest = -1;
  float distance = StickerReach;
  for (int i = 0; i < DecalCapacity(); ++i) {
    const auto middle = ClothPlace::Find(*cloth, _template->DecalSettings[size_t(i)].Position);
    const float away = middle ? glm::distance(middle->AtRest(*cloth), touched->AtRest(*cloth)) : Unlimited;
    if (away > distance) continue;
    distance = away;
    nearest = i;
  }
  return nearest;
}

std::optional<Vec3> ClothingDesignerClothingBuilder::WhereIsDecal(int index, float before) const {
  if (!_garment || !_garment->GetMesh() || index < 0 || index >= DecalCapacity()) return {};
  const auto middle = ClothPlace::Find(*_garment->GetMesh(), _template->DecalSettings[size_t(index)].Position);
  return middle ? std::optional(middle->On(*_garment, before)) : std::nullopt;
}

std::optional<Vec3> ClothingDesignerClothingBuilder::WhereIsColor(int index) const {
  const Mesh* cloth = _garment ? _garment->GetMesh().Get() : nullptr;
  if (!cloth) return {};
  struct Piece {
    ClothPlace Middle;
    Vec3 Place;
    float Size;
  };
  // Dolls front +z. Sleeves are two: their common middle lies between them.
  std::array<std::vector<Piece>, 2> sides;
  std::array<float, 2> sizes{};
  const std::vector<int> corners = cloth->Indices(0);
  for (size_t i = 0; i + 2 < corners.size(); i += 3) {
    const ClothPlace middle{{corners[i], corners[i + 1], corners[i + 2]}, Vec3(1.0f / 3)};
    const auto at = [&](size_t k) { return cloth->Vertices()[size_t(middle.Corners[k])]; };
    const auto uvAt = [&](size_t k) { return cloth->Uvs(0)[size_t(middle.Corners[k])]; };
    const Vec3 slope = glm::cross(at(1) - at(0), at(2) - at(0));
    if (slope.z <= 0 || ColorSlotAt((uvAt(0) + uvAt(1) + uvAt(2)) / 3.0f) != index) continue;
    const Vec3 place = middle.AtRest(*cloth);
    const size_t side = place.x < 0;
    sides[side].push_back({middle, place, slope.z});
    sizes[side] += slope.z;
  }
  const std::vector<Piece>& larger = sides[sizes[1] > sizes[0]];
  if (larger.empty()) return {};
  Vec3 sum(0);
  float size = 0;
  for (const Piece& piece : larger) sum += piece.Place * piece.Size, size += piece.Size;
  const auto toMiddle = [&](const Piece& piece) { return glm::distance(piece.Place, sum / size); };
  return std::ranges::min_element(larger, {}, toMiddle)->Middle.On(*_garment);
}
