#pragma once
// Selectable: base of everything on a canvas that answers to fingers and keys. It shows its state by a tint or by other
// sprites.
//
//   class Knob : public Selectable, public IPointerClick { ... };
#include "canvas/canvas.h"
#include "canvas/graphic.h"
#include "input/roles.h"

enum class SelectableState { Normal, Highlighted, Pressed, Selected, Disabled };
enum class StateLook { None, Tint, Sprites };

struct ColorBlock {
  Color Normal, Highlighted{0.95f, 0.95f, 0.95f}, Pressed{0.8f, 0.8f, 0.8f}, Selected{0.95f, 0.95f, 0.95f},
      Disabled{0.8f, 0.8f, 0.8f, 0.5f};
  float Multiplier = 1;
  float FadeSeconds = 0.1f;  // unscaled
  bool operator==(const ColorBlock&) const = default;
};

struct SpriteBlock {  // none: the image's own
  Handle<Sprite> Highlighted, Pressed, Selected, Disabled;
};

class Selectable;
enum class NavigationMode { None, Horizontal, Vertical, Automatic, Explicit };
struct Navigation {
  NavigationMode Mode = NavigationMode::Automatic;  // None: it is never selected
  bool Wrap = false;
  Ref<Selectable> Up, Down, Left, Right;  // followed by the arrow keys if Explicit
};

class Selectable : public Component,
                   public IPointerDown,
                   public IPointerUp,
                   public IPressLost,
                   public IPointerEnter,
                   public IPointerExit,
                   public ISelect,
                   public IDeselect,
                   public IMove,
                   public IGroupListener {
  DESCRIBED;

 public:
  bool Interactable() const { return _interactable; }  // its own switch
  void SetInteractable(bool interactable);
  bool IsInteractable() const { return _interactable && _groupsAllow; }  // with all groups above

  Ref<Graphic> Target() const { return _target; }  // that shows the state; none: the one beside it
  void SetTarget(Ref<Graphic> target);
  const ColorBlock& Colors() const { return _colors; }
  void SetColors(ColorBlock colors);
  StateLook Look() const { return _look; }
  void SetLook(StateLook look);
  SpriteBlock Sprites;
  Navigation Links;

  SelectableState State() const;
  void Select();  // in the current event system

  void OnPointerDown(const PointerPtr& event) override;
  void OnPointerUp(const PointerPtr& event) override;
  void OnPressLost(const PointerPtr& event) override;
  void OnPointerEnter(const PointerPtr& event) override;
  void OnPointerExit(const PointerPtr& event) override;
  void OnSelect(const BasePtr& event) override;
  void OnDeselect(const BasePtr& event) override;
  void OnMove(const MovePtr& event) override;
  void OnGroupChanged() override;

 protected:
  virtual void OnState(SelectableState state, bool instant);
  void ShowState(bool instant);
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  bool _interactable = true, _groupsAllow = true;
  bool _isPressed = false, _isTouched = false, _isSelected = false;
  StateLook _look = StateLook::Tint;
  ColorBlock _colors;
  Ref<Graphic> _target;
};

class Button : public Selectable, public IPointerClick, public ISubmit {
  DESCRIBED;

 public:
  Event<> Clicked;

  void OnPointerClick(const PointerPtr& event) override;
  void OnSubmit(const BasePtr& event) override;

 private:
  void Press();
};
