#include "text/world_text.h"

#include "object/type.h"
#include "scene/scene_object.h"
#include "text/glyph_page.h"
#include "text/text_mesh.h"

TYPE(WorldText, "Vantor.Engine.WorldText") {
  type.Base<Renderer>();
  type.Field("Text", &WorldText::Text, &WorldText::SetText);
  type.Field("Face", &WorldText::Face);
  type.Field("CharacterSize", &WorldText::CharacterSize);
  type.Field("OwnColor", &WorldText::OwnColor);
  type.Field("Rich", &WorldText::Rich);
  type.Field("Pivot", &WorldText::Pivot);
}

WorldText::Look WorldText::Now() const {
  return {_text, Face ? Face->InstanceId() : 0, CharacterSize,          OwnColor, Rich,
          Pivot, GlyphPage::Get().Version(),    Font::LanguageVersion()};
}

const TextLayout& WorldText::Arranged() const {
  Look now = Now();
  if (_arranged == now) return _layout;
  _arranged = now;
  TextStyle style;
  style.Face = Face;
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

void WorldText::Parts(std::vector<DrawItem>& into) {
  constexpr float pixels = 64;  // for the em, wherever the camera stands
  const TextLayout& layout = Arranged();
  if (layout.SizeUsed() <= 0) return;
  std::vector<StreamVertex> corners;
  AddLetters(layout, {}, pixels / layout.SizeUsed(), OwnColor, corners);
  _drawn = Now();
  if (corners.empty()) return;
  if (!_mesh) _mesh = MakeAsset<Mesh>("Text");
  Rect area = LocalArea();
  _mesh->StreamQuads(corners, Bounds::FromCorners({area.X, area.Y, 0}, {area.Right(), area.Top(), 0}));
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
