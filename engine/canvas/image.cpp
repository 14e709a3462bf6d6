/*
 * Turns sprites and textures into coloured rectangles on a canvas mesh. Setters store a value and
 * ask for a new mesh or look; BuildMesh then reads rectangle, colour and picture as they are at
 * that moment. What an Image shows is _instead where one is given, else _picture, while its
 * natural size comes from _picture alone.
 */
#include <algorithm>
#include <array>

#include "canvas/graphic.h"
#include "object/type.h"

TYPE(Image, "Vantor.Engine.Image") {
  type.Base<Graphic>();
  type.Field("Picture", &Image::Picture, &Image::SetPicture);
  type.Field("PreserveAspect", &Image::PreserveAspect, &Image::SetPreserveAspect);
  type.Method("SetPicture", &Image::SetPicture);
  type.Method("SetPreserveAspect", &Image::SetPreserveAspect);
  type.Method("TakeNaturalSize", &Image::TakeNaturalSize);
}
TYPE(TextureImage, "Vantor.Engine.TextureImage") {
  type.Base<Graphic>();
  type.Field("Picture", &TextureImage::Picture, &TextureImage::SetPicture);
  type.Field("Part", &TextureImage::Part, &TextureImage::SetPart);
  type.Method("SetPicture", &TextureImage::SetPicture);
  type.Method("SetPart", &TextureImage::SetPart);
}

void Image::SetPicture(Handle<Sprite> picture) {
  if (_picture == picture) return;
  _picture = std::move(picture);
  MeshChanged();
  Layout::Changed(*this);
}

// Layout is not told, since NaturalSize does not look at _instead: a widget that changes its state
// sprite leaves its neighbours in place.
void Image::ShowInstead(Handle<Sprite> sprite) {
  if (_instead == sprite) return;
  _instead = std::move(sprite);
  MeshChanged();
}

void Image::SetPreserveAspect(bool preserve) {
  _preserveAspect = preserve;
  MeshChanged();
}

Vec2 Image::NaturalSize() const { return _picture ? _picture->Size() * s_unitsPerMetre : Vec2(); }

// Without a picture the rectangle keeps its size, where NaturalSize would shrink it to nothing.
void Image::TakeNaturalSize() {
  if (!_picture) return;
  Rectangle().SetSize(Axis::X, NaturalSize().x);
  Rectangle().SetSize(Axis::Y, NaturalSize().y);
}

Handle<Texture> Image::GetTexture() const { return Shown() ? Shown()->GetTexture() : Handle<Texture>(); }

// The largest rectangle of that shape in the middle.
static Rect Inside(Rect box, Vec2 shape) {
  // A shape without area would be divided by below. Example: a 50 x 50 shape in a 200 x 100 box
  // grows by min(4, 2) = 2 to 100 x 100, with 50 free on either side.
  if (shape.x <= 0 || shape.y <= 0 || box.Width <= 0 || box.Height <= 0) return box;
  Vec2 size = shape * std::min(box.Width / shape.x, box.Height / shape.y), middle = box.Center();
  return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
}

void Image::BuildMesh(CanvasMesh& mesh) {
  uint32_t tint = StreamVertex::Pack(OwnColor());
  Rect place = Rectangle().Local();
  Handle<Texture> texture = GetTexture();
  // This also covers a missing sprite, for which GetTexture gives none, so Shown() can be
  // dereferenced below.
  if (!texture) return mesh.Add(place, {0, 0, 1, 1}, tint);
  const Sprite& picture = *Shown();
  Rect part = picture.Part();
  if (_preserveAspect) place = Inside(place, {part.Width, part.Height});
  Vec2 whole(std::max(1, texture->Width()), std::max(1, texture->Height()));
  Vec4 border = picture.Border();
  if (border == Vec4(0)) {
    return mesh.Add(place, {part.X / whole.x, part.Y / whole.y, part.Width / whole.x, part.Height / whole.y}, tint);
  }
  // Borders keep their size, and share what there is where the rectangle is too small for them.
  Vec4 width = border * (s_unitsPerMetre / picture.PixelsPerUnit());
  // Borders of 30 and 30 in a width of 40 get the share 40 / 60, so each becomes 20 wide and
  // nothing is left for the middle.
  float shareX = width.x + width.z > place.Width ? place.Width / (width.x + width.z) : 1;
  float shareY = width.y + width.w > place.Height ? place.Height / (width.y + width.w) : 1;
  std::array<float, 4> x{place.X, place.X + width.x * shareX, place.Right() - width.z * shareX, place.Right()};
  std::array<float, 4> y{place.Y, place.Y + width.y * shareY, place.Top() - width.w * shareY, place.Top()};
  // The same cuts in the texture, not shrunk by the shares: a squeezed border still shows its
  // whole part of the picture.
  std::array<float, 4> u{part.X, part.X + border.x, part.Right() - border.z, part.Right()};
  std::array<float, 4> v{part.Y, part.Y + border.y, part.Top() - border.w, part.Top()};
  for (size_t row = 0; row < 3; ++row)
    for (size_t column = 0; column < 3; ++column) {
      Rect cell{x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
      // A side without a border, or a middle that was squeezed away, gives no cell.
      if (cell.Width <= 0 || cell.Height <= 0) continue;
      mesh.Add(cell,
               {u[column] / whole.x, v[row] / whole.y, (u[column + 1] - u[column]) / whole.x,
                (v[row + 1] - v[row]) / whole.y},
               tint);
    }
}

// The mesh is made from rectangle, part and colour, so another texture needs only a new look.
void TextureImage::SetPicture(Handle<Texture> picture) {
  _picture = std::move(picture);
  LookChanged();
}
void TextureImage::SetPart(Rect part) {
  _part = part;
  MeshChanged();
}
void TextureImage::BuildMesh(CanvasMesh& mesh) { mesh.Add(Rectangle().Local(), _part, StreamVertex::Pack(OwnColor())); }
