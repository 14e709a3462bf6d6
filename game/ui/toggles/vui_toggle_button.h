#pragma once
// A toggle that looks like a button with a label: pressed as long as it is on.
#include "game/ui/text/vui_text.h"
#include "game/ui/toggles/vui_toggle.h"

class VUIToggleButton : public VUIToggle {
  DESCRIBED;

 public:
  // Those of the label; empty without one.
  std::string Text() const;
  void SetText(std::string text);
  Handle<Font> GetFont() const;
  void SetFont(Handle<Font> font);
  FontStyle GetFontStyle() const;
  void SetFontStyle(FontStyle style);

  void SetStyle(Handle<VUIStyleResource> style) override;

  void OnPointerDown(const PointerPtr& event) override;
  void OnPointerUp(const PointerPtr& event) override;
  void OnPointerEnter(const PointerPtr& event) override;
  void OnPointerExit(const PointerPtr& event) override;
  void OnSelect(const BasePtr& event) override;
  void OnDeselect(const BasePtr& event) override;
  void OnSubmit(const BasePtr& event) override;

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnValueChanged(bool isOn) override { ShowValue(); }
  void OnState(SelectableState state, bool instant) override;

 private:
  void ShowColors(SelectableState state, bool immediate = false);
  void ShowValue(bool immediate = false);

  Ref<VUIText> _text;
  ColorBlock _backgroundColors, _textColors;
};
