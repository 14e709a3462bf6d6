/*
 * Colours a toggle's background and label by its value and by what the pointer does. The colours
 * come from a style resource or from the toggle's own data, and the style mask decides whether
 * background and text are touched at all. ShowValue gives the resting look, the handlers lay a
 * passing one over it, and both end in ShowColors, which fades the graphics. The label is optional
 * throughout.
 */
#include "game/ui/toggles/vui_toggle_button.h"

#include "object/type.h"

TYPE(VUIToggleButton, "Vantor.VUI.VUIToggleButton") {
  type.Base<VUIToggle>();
  type.Field("Text", &VUIToggleButton::_text);
  type.Field("TextColors", &VUIToggleButton::_textColors);
}

std::string VUIToggleButton::Text() const { return _text ? _text->GetValue() : std::string(); }
void VUIToggleButton::SetText(std::string text) {
  if (_text) _text->SetValue(std::move(text));
}
Handle<Font> VUIToggleButton::GetFont() const { return _text ? _text->Style().Face : nullptr; }
void VUIToggleButton::SetFont(Handle<Font> font) {
  if (!_text) return;
  // A copy of the whole look, so that changing the face leaves size, bold and the rest as they
  // are.
  TextStyle look = _text->Style();
  look.Face = std::move(font);
  _text->SetStyle(std::move(look));
}
FontStyle VUIToggleButton::GetFontStyle() const { return _text ? _text->GetStyle() : FontStyle::Normal; }
void VUIToggleButton::SetFontStyle(::FontStyle style) {
  if (_text) _text->SetStyle(style);
}

// What the data states for this one toggle wins over the style that it is authored with, not over a later one.
void VUIToggleButton::OnWake() {
  SetStyle(Style());
  // Has to come after SetStyle, which has just filled the same field from the style.
  _backgroundColors = Colors();
}

void VUIToggleButton::OnEnabled() {
  VUIToggle::OnEnabled();
  // At once, so that a toggle does not fade into its colour as it appears.
  ShowValue(true);
}

void VUIToggleButton::SetStyle(Handle<VUIStyleResource> style) {
  VUIToggle::SetStyle(style);
  // Clearing the style keeps the colours that the last one gave.
  if (!style) return;
  const VUIStyleMask mask = ActiveStyleMask();
  // When the mask leaves out the background, its colours fall back to the defaults, while text
  // colours that are left out stay as they were.
  _backgroundColors = VUIStyleResource::ShouldStyleBackground(mask) ? style->ToggleButtonColors : ColorBlock();
  if (VUIStyleResource::ShouldStyleText(mask)) _textColors = style->ToggleButtonTextColors;
  ShowValue(true);
}

void VUIToggleButton::ShowValue(bool immediate) {
  // There is no separate colour for being on: Pressed stands for it.
  ShowColors(IsOn() ? SelectableState::Pressed : SelectableState::Normal, immediate);
}

void VUIToggleButton::ShowColors(SelectableState state, bool immediate) {
  const auto show = [&](const Ref<Graphic>& graphic, const ColorBlock& colors) {
    // States other than Highlighted and Pressed are shown in the normal colour.
    const Color color = state == SelectableState::Highlighted ? colors.Highlighted
                        : state == SelectableState::Pressed   ? colors.Pressed
                                                              : colors.Normal;
    graphic->CrossFade(color, immediate ? 0 : colors.FadeSeconds, true);
  };
  // The target graphic goes first; without one, a graphic on the same object is used, and with
  // neither only the text is coloured.
  const Ref<Graphic> background = Target() ? Target() : GetComponent<Graphic>();
  if (background && VUIStyleResource::ShouldStyleBackground(ActiveStyleMask())) show(background, _backgroundColors);
  if (!_text || !VUIStyleResource::ShouldStyleText(ActiveStyleMask())) return;
  _text->SetOwnColor({});
  show(_text, _textColors);
}

void VUIToggleButton::OnState(SelectableState state, bool instant) {
  VUIToggle::OnState(state, instant);
  // While on, a change to Highlighted or Normal still shows Pressed, so the toggle goes on looking
  // switched on.
  ShowColors(IsOn() ? SelectableState::Pressed : state, instant);
}

void VUIToggleButton::OnPointerDown(const PointerPtr& event) {
  VUIToggle::OnPointerDown(event);
  // Here and in the handlers below the base goes first, so the colour chosen by this class is the
  // last one set.
  ShowColors(SelectableState::Pressed);
}
void VUIToggleButton::OnPointerUp(const PointerPtr& event) {
  VUIToggle::OnPointerUp(event);
  ShowValue();
}
void VUIToggleButton::OnPointerEnter(const PointerPtr& event) {
  VUIToggle::OnPointerEnter(event);
  // Shown even when the toggle is on; leaving brings back the look of its value.
  ShowColors(SelectableState::Highlighted);
}
void VUIToggleButton::OnPointerExit(const PointerPtr& event) {
  VUIToggle::OnPointerExit(event);
  ShowValue();
}
void VUIToggleButton::OnSelect(const BasePtr& event) {
  VUIToggle::OnSelect(event);
  ShowColors(SelectableState::Highlighted);
}
void VUIToggleButton::OnDeselect(const BasePtr& event) {
  VUIToggle::OnDeselect(event);
  // Without a fade, unlike the pointer's leaving, which does not ask for an immediate change.
  ShowValue(true);
}
void VUIToggleButton::OnSubmit(const BasePtr& event) {
  VUIToggle::OnSubmit(event);
  ShowColors(SelectableState::Pressed);
}
