/*
 * Declares components that recolour what their fields point to whenever SetStyle hands them a
 * style. They work from that argument alone and do not remember it.
 */
#pragma once
// Stylers colour things that know nothing of styles.
#include "game/ui/styles/vui_style_resource.h"

class VUIButton;

class ButtonStyler : public Component, public IVUIStylable {
  DESCRIBED;

 public:
  void SetStyle(Handle<VUIStyleResource> style) override;

 private:
  void Author(Authoring& authoring);
  Ref<VUIButton> _button;  // left out: the one beside it
  // Both start as true, so a button is styled in full unless data say otherwise.
  bool _isBackgroundStyled = true, _isForegroundStyled = true;
};

// The inverted members use the same style colour as their plain partners, passed through Invert.
enum class ColorType { Default, Neutral, NeutralInverted, Primary, PrimaryInverted, Text, TextInverted };

class GraphicColorStyler : public Component, public IVUIStylable {
  DESCRIBED;

 public:
  void SetStyle(Handle<VUIStyleResource> style) override;

 private:
  Ref<Graphic> _target;
  ColorType _colorType = ColorType::Default;  // that of texts
};

class TextFieldStyler : public Component, public IVUIStylable {
  DESCRIBED;

 public:
  void SetStyle(Handle<VUIStyleResource> style) override;

 private:
  // Both are optional, each coloured on its own.
  Ref<Graphic> _background, _text;
};
