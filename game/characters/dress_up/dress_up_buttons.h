#pragma once
// What stands round the wardrobe's tray: the way back into the room, and the one to where clothes are made.
#include <string>

#include "game/core/time/timer.h"
#include "scene/component.h"

class VUIButton;

class DressUpCloseButton : public Component {
  DESCRIBED;

 public:
  DressUpCloseButton();
  void CloseCharacterEditor();  // unless the doll is just getting dressed
  void StartHintDelayTimer();

 protected:
  void OnDestroyed() override { _hintDelayTimer.Dispose(); }

 private:
  void PlayHint() {}  // there is none yet
  AutoTimer _hintDelayTimer;
};

class DressUpClothingDesignerButton : public Component {
  DESCRIBED;

 public:
  // `fromView`: the room that the designer leads back to. Hidden while there is no designer.
  void Initialize(const std::string& characterId, const std::string& fromView);
  void OpenClothingDesigner();  // once

 private:
  Ref<VUIButton> _button;
  std::string _characterId, _revertAction;
};
