#pragma once
// ClothingDesignerUI: what lies over the designer's stage: home, "back" and "go on", the frame in which the doll is
// seen, and the trays of all steps.
//
//   context.UI->SetConfirmButtonActive(true);
//   if (const auto tray = context.UI->GetBelow<ClothingDesignerColorsUI>(Inactive::Include)) tray->Show();
#include <functional>

#include "assets/asset.h"
#include "game/ui/elements/ui_element.h"
#include "object/event.h"

class CharacterPreviewRotator;
class ClothingDesignerTray;
class ITutorialHintHandle;
class Image;
class RectTransformFrame;
class Sprite;
class VUIButton;

// The slider below the doll that turns it. It tells at once; its panel takes its time.
class ClothingDesignerCharacterSliderUI : public Component, public IUIElement {
  DESCRIBED;

 public:
  const std::string& ID() const override { return _id; }
  void Show() override;
  void Hide() override;

 private:
  std::string _id;
  Ref<UIElementBehaviour> _panel;
};

class ClothingDesignerUI : public Component {
  DESCRIBED;

 public:
  Event<> CancelButtonClicked, ConfirmButtonClicked, HomeButtonClicked;

  bool IsCancelButtonActive() const;
  bool IsConfirmButtonActive() const;
  bool IsHomeButtonActive() const;
  void SetCancelButtonActive(bool isActive);
  void SetConfirmButtonActive(bool isActive);
  void SetHomeButtonActive(bool isActive);
  // A hand that taps "go on", after a while: only if that is there, and no longer than it is.
  void SetConfirmHintActive(bool isActive);
  // While there is one, "go on" calls it instead of raising its event. None ends that.
  void SetConfirmButtonClickedOverride(std::function<void()> handler) { _confirmOverride = std::move(handler); }

  void SetRotationSliderActive(bool isActive);  // whether a finger turns the doll, and sees a slider for that
  void ResetModelRotation();
  Ref<CharacterPreviewRotator> Rotator() const { return _rotator; }

  void ResizeForVerticalTray(const ClothingDesignerTray& tray);  // the doll makes room for it at the right
  void ResizeToFill();

 protected:
  void OnWake() override;
  void OnLateUpdate() override;

 private:
  void OnConfirmButtonClicked();

  Ref<VUIButton> _cancelButton, _confirmButton, _homeButton;
  Ref<ITutorialHintHandle> _confirmHint;
  Ref<RectTransformFrame> _characterFrame;
  Ref<CharacterPreviewRotator> _rotator;
  Ref<ClothingDesignerCharacterSliderUI> _sliderUI;
  std::function<void()> _confirmOverride;
};

// A row of pips: how far the child has come.
class ClothingDesignerStepPips : public Component {
  DESCRIBED;

 public:
  void SetStepCount(int count);
  void UpdatePips(int completed);

 private:
  Handle<Sprite> _onSprite, _offSprite;
  Ref<Image> _template;  // switched off
  std::vector<Ref<Image>> _pips;
};
