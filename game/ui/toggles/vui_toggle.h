#pragma once
// Toggles: things that are on or off. They tell of presses as buttons do, so effects stand beside them, too.
//
//   toggle->ValueChanged.Add(this, &SettingsView::OnMusicSwitched);       // with the new value
#include "canvas/toggle.h"
#include "game/ui/buttons/ivui_button.h"
#include "game/ui/styles/vui_style_resource.h"

class VUIToggle : public Toggle, public IVUIButton, public IVUIElement, public IVUIStylable {
  DESCRIBED;

 public:
  VUIStyleMask DefaultStyleMask = VUIStyleMask::Default;
  PlatformStyleMaskDictionary PlatformSpecificStyleMasks;
  VUIStyleMask ActiveStyleMask() const { return MaskForTarget(PlatformSpecificStyleMasks, DefaultStyleMask); }

  const Handle<VUIStyleResource>& Style() const { return _style; }
  void SetStyle(Handle<VUIStyleResource> style) override { _style = std::move(style); }

  void OnPointerDown(const PointerPtr& event) override;
  void OnPointerUp(const PointerPtr& event) override;
  void OnPointerEnter(const PointerPtr& event) override;
  void OnPointerExit(const PointerPtr& event) override;
  void OnSelect(const BasePtr& event) override;
  void OnDeselect(const BasePtr& event) override;
  void OnSubmit(const BasePtr& event) override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  virtual void OnValueChanged(bool isOn) {}

 private:
  void Changed(bool isOn) { OnValueChanged(isOn); }
  void Tell(const Event<Ref<IVUIButton>>& event);
  Handle<VUIStyleResource> _style;
  bool _isPointerInside = false;
};

// Several of which one is chosen.
class VUIToggleGroup : public ToggleGroup {
  DESCRIBED;

 public:
  Event<Ref<Toggle>> ActiveToggleChanged;  // none when all are off

  void AddToggle(Ref<Toggle> toggle);
  void RemoveToggle(Ref<Toggle> toggle);
  Ref<Toggle> GetActiveToggle() const { return Chosen(); }

 private:
  void OnToggleChanged();
  std::vector<Ref<Toggle>> _added;
  Ref<Toggle> _selectedToggle;
};
