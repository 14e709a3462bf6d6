#pragma once
// WorldText: letters that stand in the room.
//
//   WorldText& sign = object.AddComponent<WorldText>();
//   sign.SetText("Gloamery");
//   float width = sign.WorldBounds().Size().x;              // right at any time, also while it is inactive
#include <string>

#include "render/renderer.h"
#include "text/text_layout.h"

class WorldText : public Renderer {
  DESCRIBED;

 public:
  Handle<Font> Letters;     // none: the font of the house
  float CharacterSize = 1;  // of the em, in the object's own units
  Color OwnColor;
  bool Rich = true;
  Alignment Pivot = Alignment::UpperLeft;  // which point of the text stands at the object's position

  const std::string& Text() const { return _text; }
  void SetText(std::string text) { _text = std::move(text); }

  // As wide as the letters one by one: without kerning.
  Bounds WorldBounds() const override;
  void Parts(std::vector<DrawItem>& into) override;
  bool IsAtRest() const override;
  void Face(const ViewPoint& view) override;  // a flat view says how many pixels its letters have

 private:
  struct Look {
    std::string Text;
    int32_t Face = 0;
    float Size = 0;
    Color Tint;
    bool Rich = false;
    Alignment Pivot = Alignment::UpperLeft;
    uint32_t Page = 0, Language = 0;
    bool operator==(const Look&) const = default;
  };
  Look Now() const;
  const TextLayout& Arranged() const;
  Rect LocalArea() const;
  void BuildMesh();

  std::string _text;
  mutable TextLayout _layout;
  mutable Look _arranged, _drawn;
  float _pixelsPerUnit = 0;  // on the screen, in a flat view; 0: there is none
  Handle<Mesh> _mesh;
  Handle<Material> _plain;
};
