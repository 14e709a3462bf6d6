#pragma once
// VUIButtonEffect: what a button does, as a part that stands beside it. Screens are put together from such parts.
//
//   class ShakeEffect : public VUIButtonEffect {
//     void OnButtonPressed(IVUIButton& button) override { ... }
//   };
//
// Effects of one button run in the order in which they were enabled. Overrides of the engine's callbacks call these.
#include <string>

#include "game/ui/buttons/ivui_button.h"
#include "scene/component.h"

class VantorUIConfiguration;

class VUIButtonEffect : public Component {
  DESCRIBED;

 public:
  std::string ConfigID;    // by which a configuration may change it
  Ref<IVUIButton> Button;  // on the same object; found when it wakes

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  virtual void OnButtonDeselected(IVUIButton& button) {}
  virtual void OnButtonPressed(IVUIButton& button) {}
  virtual void OnButtonReleased(IVUIButton& button) {}
  virtual void OnButtonSelected(IVUIButton& button) {}
  virtual void OnConfigurationUpdated(const VantorUIConfiguration& configuration) {}
  void TakeConfiguration();  // again, after what it says has been set by others

 private:
  void Deselected() { OnButtonDeselected(*Button); }
  void Pressed() { OnButtonPressed(*Button); }
  void Released() { OnButtonReleased(*Button); }
  void Selected() { OnButtonSelected(*Button); }
};
