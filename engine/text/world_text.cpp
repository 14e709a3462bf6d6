#include "text/world_text.h"

#include "object/type.h"
#include "render/painter.h"
#include "render/screen.h"
#include "scene/scene_object.h"
#include "text/glyph_page.h"
#include "text/text_mesh.h"

TYPE(WorldText, "Vantor.Engine.WorldText") {
  type.Base<Renderer>();
  type.Field("Text", &WorldText::Text, &WorldText::SetText);
  type.Field("Face", &WorldText::Letters);
  type.Field("CharacterSize", &WorldText::CharacterSize);
  type.Field("OwnColor", &WorldText::OwnColor);
  type.Field("Rich", &WorldText::Rich);
  type.Field("Pivot", &WorldText::Pivot);
  type.Method("SetText", &WorldText::SetText);
}

WorldText::Look WorldText::Now() const {
  return {_text, Letters ? Letters->InstanceId() : 0, CharacterSize,          OwnColor, Rich,
          Pivot, GlyphPage::Get().Version(),          Font::LanguageVersion()};
}

const TextLayout& WorldText::Arranged() const {
  Look now = Now();
  if (_arranged == now) return _layout;
  _arranged = now;
  TextStyle style;
  style.Face = Letters;
  style.Size = CharacterSize;
  style.Rich = Rich;
  style.Wrap = style.Kerning = false;
  // A box without size puts each line where the pivot wants it.
  style.Align = Pivot;
  _layout.Build(_text, style, {0, 0});
  return _layout;
}

Rect WorldText::LocalArea() const {
  Vec2 extent = Arranged().Extent(), fraction = FractionOf(Pivot);
  return {-extent.x * fraction.x, -extent.y * fraction.y, extent.x, extent.y};
}

Bounds WorldText::WorldBounds() const {
  Rect area = LocalArea();
  return BoundsThrough(Bounds::FromCorners({area.X, area.Y, 0}, {area.Right(), area.Top(), 0}), OwnObject().ToWorld());
}

bool WorldText::IsAtRest() const { return _drawn == Now(); }

void WorldText::Face(const ViewPoint& view) {
  if (view.IsPerspective || !_mesh) return;
  const float pixels = view.Projection[1][1] * float(Screen::Size().y) / 2 * LargestScale(OwnObject().ToWorld());
  // What gives way under a finger keeps its letters.
  if (std::abs(pixels - _pixelsPerUnit) <= 0.15f * _pixelsPerUnit) return;
  _pixelsPerUnit = pixels;
  BuildMesh();
}

void WorldText::BuildMesh() {
  constexpr float pixels = 64;  // for the em, wherever the camera stands
  const TextLayout& layout = Arranged();
  std::vector<StreamVertex> corners;
  AddLetters(layout, {}, _pixelsPerUnit > 0 ? _pixelsPerUnit : pixels / layout.SizeUsed(), OwnColor, corners);
  Rect area = LocalArea();
  _mesh->StreamQuads(corners, Bounds::FromCorners({area.X, area.Y, 0}, {area.Right(), area.Top(), 0}));
}

void WorldText::Parts(std::vector<DrawItem>& into) {
  const TextLayout& layout = Arranged();
  _drawn = Now();
  if (layout.SizeUsed() <= 0 || layout.Glyphs().empty()) return;
  if (!_mesh) _mesh = MakeAsset<Mesh>("Text");
  BuildMesh();
  Handle<Texture> page = GlyphPage::Get().Picture();
  DrawItem common;
  common.Pose = OwnObject().ToWorld();
  common.Extras.MainTexture = page.Get();
  if (!Materials().empty()) return MeshParts(*_mesh, common, into);
  if (!_plain) _plain = Material::Make("sprite");
  common.Shape = _mesh.Get();
  common.Look = _plain.Get();
  into.push_back(common);
}
