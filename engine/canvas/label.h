#pragma once
// Label: a text on a canvas.
//
//   Label& title = object.AddComponent<Label>();
//   title.SetText("Hello, <b>house</b>");
//   TextStyle style = title.Style();
//   style.Size = 32;
//   title.SetStyle(style);
#include <optional>
#include <string>

#include "canvas/graphic.h"
#include "canvas/layout.h"
#include "text/text_layout.h"

class Label : public Graphic, public ILayoutSource {
  DESCRIBED;

 public:
  const std::string& Text() const { return _text; }
  void SetText(std::string text);  // the same again does nothing
  const TextStyle& Style() const { return _style; }
  void SetStyle(TextStyle style);

  // As it stands in its rectangle now; places count from the upper left corner.
  const TextLayout& Arranged() const;
  std::optional<std::string> LinkAt(Vec2 screen, Ref<Camera> camera) const;

  Handle<Texture> GetTexture() const override;
  LayoutSize Size(Axis axis) const override;  // as wide as its longest line, as high as its width makes it

 protected:
  void BuildMesh(CanvasMesh& mesh) override;
  Handle<Asset> MeshSource() const override { return _style.Face; }
  bool ShowsLetters() const override { return true; }

 private:
  void Changed();

  std::string _text;
  TextStyle _style;
  mutable TextLayout _layout;
  mutable std::optional<float> _wishedWidth;
  mutable std::optional<std::pair<float, float>> _wishedHeight;  // at which width
};
