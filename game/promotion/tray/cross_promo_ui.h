#pragma once
// CrossPromoUI: how the drawer looks and slides. Its knob stays at the edge of the screen while it is closed, and opens
// it; without its knob all of it is gone.
//
//   _ui->SetToAnchor(eScreenPosition::BOTTOM);
//   _ui->Show(mayClose);
//   _ui->Hide({.Immediately = true, .HidesButton = true});
#include <vector>

#include "object/event.h"
#include "scene/component.h"

class CrossPromoConfiguration;
class LocalizedText;
class UIButton;
class UIPanel;
class VantorSprite;
enum class eScreenPosition;

class CrossPromoUI : public Component {
  DESCRIBED;

 public:
  struct Closing {
    bool Immediately = false;
    bool HidesButton = false;
  };
  Event<> TrayButtonFired;
  Event<> TrayOpened, TrayClosed;
  Event<bool> Visible, Invisible;  // whether at once
  Event<> TrayScaleChange;         // the stretch between its ends has changed

  void SetToAnchor(eScreenPosition edge);
  void Configure(const CrossPromoConfiguration& configuration);  // size, words, speed
  void Show(bool mayClose);
  void Hide(const Closing& closing);
  bool IsTrayOpen() const { return _isTrayOpen; }
  // Whatever it does meanwhile, it is not seen. It comes back by sliding in, unless instantly.
  void SetVisible(bool visible, bool instant);
  bool IsVisible() const { return _isVisible; }

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  void UpdateTrayScale();
  void ShowKnob(bool isShown);
  void SetupBackground();
  void OnKnobFired() { TrayButtonFired(); }

  Ref<SceneObject> _root;         // at the edge of the screen
  Ref<UIPanel> _bar, _panel;      // the knob with all below it; the drawer
  Ref<SceneObject> _begin, _end;  // of its icons
  Ref<SceneObject> _label;        // for parents: what this is
  Ref<LocalizedText> _advertisementText;
  Ref<UIButton> _knob;
  Ref<VantorSprite> _arrow;
  std::vector<Ref<VantorSprite>> _background, _darkenedBackgrounds;  // in white: the style dyes them

  Ref<const CrossPromoConfiguration> _configuration;
  Vec2 _screen;  // for which it has its size
  bool _isTrayOpen = false, _isVisible = true;
  float _second = 0, _totalTimeSpent = 0;  // open
};
