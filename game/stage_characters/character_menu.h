#pragma once
// CharacterMenu: the buttons that pop up beside a doll's head when it is tapped. One doll at a time has them, for a
// while, and none while a doll is being dressed.
//
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "Menu/CharacterMenu.Show" }]
//
// Its animator has a state and a trigger of each name in AnimationParameters, and the bool Clicked, which is up while a
// finger has a button.
#include <string>
#include <vector>

#include "game/core/time/timer.h"
#include "game/ui/elements/ui_element.h"
#include "input/roles.h"

class Animator;
class Authoring;
class CharacterHandler;
class Graphic;
class VUIButton;

class CharacterMenu : public Component, public IShowable, public IHideable, public IPotentialDrag, public IDrag {
  DESCRIBED;

 public:
  struct AnimationParameters {
    std::string ShowAnimation = "Show", HideAnimation = "Hide", Clicked = "Clicked";
  };

  CharacterMenu();
  bool IsShowing() const { return _isShowing; }
  void Show() override;
  void Hide() override;
  void SetActive(bool isActive);  // false: it stays away, and leaves first if it is there; true: it may come again
  static void HideOthers(Ref<CharacterMenu> menu);

  // For wires.
  void CycleMenu() { _isShowing ? Hide() : Show(); }
  void TryShowUnique();  // unless another doll has its menu
  void SnapDisable();    // gone at once
  void OnCharacterEditorOpening();
  void OnCharacterEditorClosing() { _isCharacterEditorOpen = false; }
  void OnDragEnded();

  // A finger that slips on a button still taps it, and does not carry the doll away.
  void OnPotentialDrag(const PointerPtr& event) override { event->Dragged = nullptr; }
  void OnDrag(const PointerPtr&) override {}

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnLateUpdate() override;
  void OnDestroyed() override { _timer.Dispose(); }

 private:
  void Author(Authoring& authoring);
  void SetButtons(bool isEnabled);
  void Close();
  void Animate(const std::string& trigger, const std::string& other);
  void OnPressed();
  void OnReleased();

  static inline std::vector<Ref<CharacterMenu>> s_characterMenus;  // those that are enabled

  AnimationParameters _animationParameters;
  std::vector<Ref<VUIButton>> _vuiButtons;
  std::vector<Ref<Graphic>> _raycastImages;
  float _visibleDuration = 10;  // seconds
  float _width = 0.4f;          // metres
  Ref<::Animator> _animator;
  Ref<CharacterHandler> _handler;

  AutoTimer _timer;
  bool _isShowing = false, _isDeactivationQueued = false, _isCharacterEditorOpen = false;
};
