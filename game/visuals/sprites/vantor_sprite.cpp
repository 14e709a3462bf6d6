/*
 * Picks one named picture from an atlas at the resolution that suits the screen and streams it as
 * a mesh, with tint and alpha packed into its vertices. Shown() keeps the choice in _shown;
 * another atlas, bundle or sprite empties it, and another screen scale renews it. The material is
 * only looked up in Parts(), which moves on to further resolutions until one has it.
 */
#include "game/visuals/sprites/vantor_sprite.h"

#include <algorithm>

#include "assets/assets.h"
#include "assets/bundle.h"
#include "object/type.h"
#include "render/screen.h"

TYPE(VantorSprite, "Vantor.Sprites.VantorSprite") {
  type.Base<Renderer>();
  type.Field("AtlasData", &VantorSprite::_atlasData);
  type.Field("CurrentSprite", &VantorSprite::_currentSprite);
  type.Field("Tint", &VantorSprite::Tint);
  type.Field("Alpha", &VantorSprite::Alpha);
  type.Field("SpriteId", &VantorSprite::SpriteId, &VantorSprite::SetSpriteId);
  type.Method("SetAlpha", &VantorSprite::SetAlpha);
  type.Method("SwitchSprite", &VantorSprite::SwitchSprite);
}

// Twice the screen's height over 768, so a height of 1536 gives 4. A custom scale above 0 takes
// its place.
float VantorSprite::ScreenScale() {
  if (s_customScreenScale > 0) return s_customScreenScale;
  constexpr float designHeight = 768;
  return 2 * float(Screen::Size().y) / designHeight;
}

// Shared by all sprites and announced to none: they notice because Shown() and IsAtRest() compare
// scales.
void VantorSprite::SetScreenScale(float scale) { s_customScreenScale = scale; }

const VantorSpriteAtlasData* VantorSprite::Atlas() const {
  return _atlasData ? _atlasData->Root().GetComponent<VantorSpriteAtlasData>().Get() : nullptr;
}

void VantorSprite::SwitchCollection(Handle<Template> atlas) {
  if (_atlasData == atlas) return;
  _atlasData = std::move(atlas);
  // Bundle and name belonged to the old atlas, so SetSourceBundle has to come after this call.
  // Until a new name is given, the first sprite shows.
  _sourceBundle = nullptr;
  _currentSprite.clear();
  _shown = {};
  LookChanged();
}

void VantorSprite::SetSourceBundle(Ref<AssetBundle> bundle) {
  _sourceBundle = bundle;
  _shown = {};
  LookChanged();
}

void VantorSprite::SwitchCollectionAndSprite(Handle<Template> atlas, const std::string& name) {
  // The atlas goes first, since a change of it clears the sprite's name.
  SwitchCollection(std::move(atlas));
  SwitchSprite(name);
}

void VantorSprite::SwitchSprite(const std::string& name) {
  if (_currentSprite == name) return;
  _currentSprite = name;
  _shown = {};
  LookChanged();
}

bool VantorSprite::HasSprite(const std::string& name) const {
  const VantorSpriteAtlasData* atlas = Atlas();
  return atlas && std::ranges::find(atlas->Sprites, name) != atlas->Sprites.end();
}

int VantorSprite::SpriteId() const {
  const VantorSpriteAtlasData* atlas = Atlas();
  if (!atlas) return -1;
  const auto found = std::ranges::find(atlas->Sprites, _currentSprite);
  return found == atlas->Sprites.end() ? 0 : int(found - atlas->Sprites.begin());
}

void VantorSprite::SetSpriteId(int id) {
  const VantorSpriteAtlasData* atlas = Atlas();
  if (atlas && id >= 0 && size_t(id) < atlas->Sprites.size()) SwitchSprite(atlas->Sprites[size_t(id)]);
}

const VantorSprite::Source& VantorSprite::Shown() const {
  const float scale = ScreenScale();
  // An emptied _shown has scale 0, which differs from every positive scale and so forces a new
  // choice.
  if (_shown.Scale == scale) return _shown;
  _shown = {.Scale = scale};
  const VantorSpriteAtlasData* atlas = Atlas();
  if (!atlas || atlas->Sprites.empty()) return _shown;
  Choose(atlas->ResolutionFor(scale));
  return _shown;
}

// With a resolution, the atlas must have sprites, as SpriteId() gives 0 even for an empty list.
// Scale is left alone, so Shown() keeps what is chosen here.
void VantorSprite::Choose(const AtlasDataResolution* resolution) const {
  _shown.Resolution = resolution;
  _shown.Data = nullptr;
  if (!resolution) return;
  const auto found = resolution->SpriteDataList.find(Atlas()->Sprites[size_t(SpriteId())]);
  if (found != resolution->SpriteDataList.end()) _shown.Data = &found->second;
}

Bounds VantorSprite::WorldBounds() const {
  const SpriteData* data = Shown().Data;
  if (!data || data->Vertices.empty()) return {OwnObject().Position(), {}};
  Bounds local{data->Vertices.front(), {}};
  for (const Vec3& vertex : data->Vertices) local.Include(vertex);
  return BoundsThrough(local, OwnObject().ToWorld());
}

// Tint and Alpha can be written without LookChanged(), so what was last drawn is compared with
// what holds now.
bool VantorSprite::IsAtRest() const { return _drawn == Now(); }

// An atlas may have come in a bundle that is no part of the game.
Handle<Material> VantorSprite::FindMaterial(const std::string& path) const {
  // A bundle set here, or else the atlas's own, is the only place asked, even if it lacks the
  // material.
  if (const Ref<AssetBundle> source = _sourceBundle ? _sourceBundle : Atlas()->SourceBundle)
    return source->Load<Material>(path);
  if (Handle<Material> packaged = Packaged::Find<Material>(path)) return packaged;
  for (const Ref<AssetBundle>& bundle : AssetBundle::OpenBundles())
    if (Handle<Material> found = bundle->Load<Material>(path)) return found;
  return {};
}

void VantorSprite::Parts(std::vector<DrawItem>& into) {
  _drawn = Now();
  // Each turn finds the material or moves on. After the last resolution, or at one that lacks the
  // sprite, Data is null, which ends the loop with nothing to draw.
  while (Shown().Data && !_shown.Look) {
    _shown.Look = FindMaterial(_shown.Data->Material);
    const bool isLast = _shown.Resolution == &Atlas()->Resolutions.back();
    if (!_shown.Look) Choose(isLast ? nullptr : _shown.Resolution + 1);  // the next lower one
  }
  const SpriteData* data = _shown.Data;
  if (!data) return;
  const uint32_t tint = StreamVertex::Pack({Tint.R, Tint.G, Tint.B, Tint.A * Alpha});
  std::vector<StreamVertex> vertices;
  for (size_t i = 0; i < data->Vertices.size(); ++i) vertices.push_back({data->Vertices[i], tint, data->Uvs.at(i)});
  const std::vector<uint16_t> indices(data->Indices.begin(), data->Indices.end());
  if (!_mesh) _mesh = MakeAsset<Mesh>("Sprite");
  Bounds local{data->Vertices.front(), {}};
  for (const Vec3& vertex : data->Vertices) local.Include(vertex);
  _mesh->Stream(vertices, indices, local);
  DrawItem common;
  common.Pose = OwnObject().ToWorld();
  const Handle<Texture> page = _shown.Look->Get<Handle<Texture>>("_MainTex");
  common.Extras.MainTexture = page.Get();
  MeshParts(*_mesh, *_shown.Look, common, into);
}
