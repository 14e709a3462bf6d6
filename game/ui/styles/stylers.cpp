/*
 * Carries the colours of a VUIStyleResource over to buttons, single graphics and text fields. Each
 * component receives the style through SetStyle and writes the colours to its targets at once.
 * None of them keeps the style, so a colour changed in the resource later shows only after another
 * SetStyle.
 */
#include "authored/authoring.h"
#include "game/core/values/colors.h"
#include "game/ui/buttons/vui_button.h"
#include "game/ui/styles/vui_style_resource.h"
#include "object/type.h"

class VUIButton;

// Stylers colour things that know nothing of styles.
class ButtonStyler : public Component, public IVUIStylable {
  DESCRIBED;

 public:
  void SetStyle(Handle<VUIStyleResource> style) override;

 private:
  void Author(Authoring& authoring);
  Ref<VUIButton> _button;  // left out: the one beside it
  // Each switches off one half of the styling; the button's own style mask is asked before either.
  bool _isBackgroundStyled = true, _isForegroundStyled = true;
};

// Default and Text end in the same colour. The inverted members have no colours of their own in
// the style: they are worked out from the plain ones.
enum class ColorType { Default, Neutral, NeutralInverted, Primary, PrimaryInverted, Text, TextInverted };

// Gives one graphic one colour of the style, chosen in data by _colorType.
class GraphicColorStyler : public Component, public IVUIStylable {
  DESCRIBED;

 public:
  void SetStyle(Handle<VUIStyleResource> style) override;

 private:
  Ref<Graphic> _target;
  ColorType _colorType = ColorType::Default;  // that of texts
};

// Gives a field's background the neutral colour and its text the text colour.
class TextFieldStyler : public Component, public IVUIStylable {
  DESCRIBED;

 public:
  void SetStyle(Handle<VUIStyleResource> style) override;

 private:
  // Either may be empty; SetStyle then colours just the other.
  Ref<Graphic> _background, _text;
};

TYPE(ButtonStyler, "Vantor.VUI.ButtonStyler") {
  type.Base<Component>();
  type.Field("Button", &ButtonStyler::_button);
  type.Field("IsBackgroundStyled", &ButtonStyler::_isBackgroundStyled);
  type.Field("IsForegroundStyled", &ButtonStyler::_isForegroundStyled);
  type.Authoring(&ButtonStyler::Author);
}
// Data refer to the members by these names, so a renamed one no longer matches data that use it.
TYPE(ColorType, "Vantor.VUI.ColorType") {
  type.Member("Default", ColorType::Default);
  type.Member("Neutral", ColorType::Neutral);
  type.Member("NeutralInverted", ColorType::NeutralInverted);
  type.Member("Primary", ColorType::Primary);
  type.Member("PrimaryInverted", ColorType::PrimaryInverted);
  type.Member("Text", ColorType::Text);
  type.Member("TextInverted", ColorType::TextInverted);
}
TYPE(GraphicColorStyler, "Vantor.VUI.GraphicColorStyler") {
  type.Base<Component>();
  type.Field("Target", &GraphicColorStyler::_target);
  type.Field("ColorType", &GraphicColorStyler::_colorType);
}
TYPE(TextFieldStyler, "Vantor.VUI.TextFieldStyler") {
  type.Base<Component>();
  type.Field("Background", &TextFieldStyler::_background);
  type.Field("Text", &TextFieldStyler::_text);
}

// Fills in the button while authoring. SetStyle does not search for one itself and does nothing
// while _button is empty.
void ButtonStyler::Author(Authoring& authoring) { authoring.Default(_button, GetComponent<VUIButton>()); }

void ButtonStyler::SetStyle(Handle<VUIStyleResource> style) {
  // The mask's Background part decides for both halves: without it the text colours stay as they
  // are too, even with _isForegroundStyled set.
  if (!style || !_button || !VUIStyleResource::ShouldStyleBackground(_button->ActiveStyleMask())) return;
  if (_isBackgroundStyled) _button->SetBackgroundColors(style->ButtonColors);
  if (_isForegroundStyled) _button->SetForegroundColors(style->ButtonTextColors);
}

void GraphicColorStyler::SetStyle(Handle<VUIStyleResource> style) {
  if (!style || !_target) return;
  // The return type is deduced, so every case has to return the very same type.
  const auto color = [&] {
    switch (_colorType) {
      case ColorType::Neutral: return style->NeutralColor;
      case ColorType::NeutralInverted: return Invert(style->NeutralColor);
      case ColorType::Primary: return style->PrimaryColor;
      case ColorType::PrimaryInverted: return Invert(style->PrimaryColor);
      case ColorType::TextInverted: return Invert(style->TextColor);
      // Takes in Default and Text, and a value that has no case of its own.
      default: return style->TextColor;
    }
  };
  _target->SetOwnColor(color());
}

void TextFieldStyler::SetStyle(Handle<VUIStyleResource> style) {
  if (!style) return;
  if (_background) _background->SetOwnColor(style->NeutralColor);
  if (_text) _text->SetOwnColor(style->TextColor);
}
