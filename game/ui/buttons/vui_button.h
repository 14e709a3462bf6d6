#pragma once
// VUIButton: the push button of all screens.
//
//   button->Released.Add(this, &Wardrobe::OnDollChosen);
//
// Released comes when the finger lifts, once for each press, and never after it slid off or began to scroll. What else
// a button does is put beside it as VUIButtonEffects. Its picture and its label take the colours of its state.
#include "canvas/selectable.h"
#include "game/ui/buttons/ivui_button.h"
#include "game/ui/styles/style_mask.h"

class VUIText;

class VUIButton : public Button, public IVUIButton, public IVUIElement {
  DESCRIBED;

 public:
  VUIStyleMask DefaultStyleMask = VUIStyleMask::Default;
  PlatformStyleMaskDictionary PlatformSpecificStyleMasks;
  VUIStyleMask ActiveStyleMask() const { return MaskForTarget(PlatformSpecificStyleMasks, DefaultStyleMask); }

  Ref<VUIText> Text() const { return _text; }
  const ColorBlock& BackgroundColors() const { return Colors(); }
  void SetBackgroundColors(const ColorBlock& colors) { SetColors(colors); }
  const ColorBlock& ForegroundColors() const { return _textColors; }
  void SetForegroundColors(const ColorBlock& colors);

  void OnPointerDown(const PointerPtr& event) override;
  void OnPointerUp(const PointerPtr& event) override;
  void OnPointerEnter(const PointerPtr& event) override;
  void OnPointerExit(const PointerPtr& event) override;
  void OnPointerClick(const PointerPtr& event) override;
  void OnSelect(const BasePtr& event) override;
  void OnDeselect(const BasePtr& event) override;
  void OnSubmit(const BasePtr& event) override;

 protected:
  void OnState(SelectableState state, bool instant) override;
  void OnDisabled() override;

  static bool IsEventSystemEnabled();
  // Whether a finger that went down and up there has tapped. Only a VUIEventSystem can tell.
  static bool IsBelowDragThreshold(Vec2 press, Vec2 lift);

 private:
  void Tell(const Event<Ref<IVUIButton>>& event);
  void Release();
  void ShowColors(SelectableState state, bool instant = false);

  Ref<VUIText> _text;
  bool _isTextStyled = true;
  ColorBlock _textColors;
  bool _didPointerUpHandleReleasedAction = false;  // its click, still to come, must not release again
  bool _isPointerInside = false;
};

// For surfaces that pass on touches of their own: it hears only those that began with a real press on the screen.
class VUIButtonAds : public VUIButton {
 public:
  void OnPointerDown(const PointerPtr& event) override;
  void OnPointerUp(const PointerPtr& event) override;
  void OnPointerEnter(const PointerPtr& event) override;
  void OnPointerExit(const PointerPtr& event) override;
  void OnPointerClick(const PointerPtr& event) override;

 private:
  bool _wasButtonPressed = false;
};
