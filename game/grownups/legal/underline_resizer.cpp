/*
 * Fits the width of an underline to its text whenever the size changes, and leaves its height
 * alone.
 */
#include "canvas/canvas_rect.h"
#include "game/ui/text/vui_text.h"
#include "object/type.h"

// Keeps a line below a text a little longer than its letters.
class UnderlineResizer : public Component, public ISizeListener {
  DESCRIBED;

 public:
  void OnSizeChanged() override {
    if (!_text || !_underline) return;
    // Capped at the text's own rectangle: letters 200 wide give 230, but only 210 in a rectangle
    // of 210.
    const float width = std::min(_text->Arranged().Extent().x * 1.15f, _text->Rectangle().Size().x);
    _underline->SetSizeDelta({width, _underline->SizeDelta().y});
  }

 private:
  Ref<VUIText> _text;
  Ref<CanvasRect> _underline;
};

TYPE(UnderlineResizer, "Vantor.Legal.UI.UnderlineResizer") {
  type.Base<Component>();
  type.Field("Text", &UnderlineResizer::_text);
  type.Field("Underline", &UnderlineResizer::_underline);
}
