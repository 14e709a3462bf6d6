#include "object/type.h"
#include "render/frame/plain_materials.h"
#include "render/renderer.h"
#include "scene/scene_object.h"

TYPE(SpriteRenderer, "Vantor.Engine.SpriteRenderer") {
  type.Base<Renderer>();
  type.Field("Picture", &SpriteRenderer::Picture, &SpriteRenderer::SetPicture);
  type.Field("Tint", &SpriteRenderer::Tint);
}
TYPE(Sprite, "Vantor.Engine.Sprite") {
  type.Base<Asset>();
  type.Field("Texture", &Sprite::_texture);
  type.Field("Pivot", &Sprite::_pivot);
  type.Field("PixelsPerUnit", &Sprite::_pixelsPerUnit);
  type.Field("Border", &Sprite::_border);
}

Handle<Sprite> Sprite::Make(Handle<Texture> texture, Vec2 pivot, float pixelsPerUnit) {
  Handle<Sprite> made = MakeAsset<Sprite>(texture ? texture->Name() : std::string());
  made->_texture = std::move(texture);
  made->_pivot = pivot;
  made->_pixelsPerUnit = pixelsPerUnit;
  return made;
}

Handle<Sprite> Sprite::Make(Handle<Texture> texture, const Rect& part, Vec2 pivot, float pixelsPerUnit) {
  Handle<Sprite> made = Make(std::move(texture), pivot, pixelsPerUnit);
  made->_part = part;
  return made;
}

Rect Sprite::Part() const {
  if (_part) return *_part;
  return _texture ? Rect{0, 0, float(_texture->Width()), float(_texture->Height())} : Rect{};
}

Vec2 Sprite::Size() const { return Vec2(Part().Width, Part().Height) / _pixelsPerUnit; }

void SpriteRenderer::SetPicture(Handle<Sprite> picture) {
  _picture = std::move(picture);
  LookChanged();
}

Bounds SpriteRenderer::WorldBounds() const {
  if (!_picture) return {OwnObject().Position(), {}};
  Vec2 size = _picture->Size(), low = -_picture->Pivot() * size;
  return BoundsThrough(Bounds::FromCorners(Vec3(low, 0), Vec3(low + size, 0)), OwnObject().ToWorld());
}

// Nobody tells of a tint that code or a clip has written, nor of a texture that got another picture.
bool SpriteRenderer::IsAtRest() const {
  return Tint == _shownTint && (_picture ? _picture->Size() : Vec2(0)) == _shownSize;
}

void SpriteRenderer::Parts(std::vector<DrawItem>& into) {
  _shownTint = Tint;
  _shownSize = _picture ? _picture->Size() : Vec2(0);
  if (!_picture || !_picture->GetTexture()) return;
  const Texture& texture = *_picture->GetTexture();
  Rect part = _picture->Part();
  Vec2 size = _picture->Size(), low = -_picture->Pivot() * size, high = low + size;
  Vec2 whole(std::max(1, texture.Width()), std::max(1, texture.Height()));
  Vec2 from = Vec2(part.X, part.Y) / whole, to = Vec2(part.Right(), part.Top()) / whole;
  uint32_t tint = StreamVertex::Pack(Tint);
  const StreamVertex vertices[] = {{{low.x, low.y, 0}, tint, {from.x, from.y}},
                                   {{low.x, high.y, 0}, tint, {from.x, to.y}},
                                   {{high.x, high.y, 0}, tint, {to.x, to.y}},
                                   {{high.x, low.y, 0}, tint, {to.x, from.y}}};
  static const uint16_t s_indices[] = {0, 1, 2, 0, 2, 3};
  if (!_mesh) _mesh = MakeAsset<Mesh>("Sprite");
  _mesh->Stream(vertices, s_indices, Bounds::FromCorners(Vec3(low, 0), Vec3(high, 0)));
  DrawItem common;
  common.Pose = OwnObject().ToWorld();
  if (!Block() || !Block()->Find("_MainTex")) common.Extras.MainTexture = &texture;  // a film may take its place
  MeshParts(*_mesh, PlainMaterials::Sprite(), common, into);
}
