#pragma once
// Slider and ScrollBar: values that a finger sets along a line.
#include "canvas/selectable.h"

enum class Direction { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

// A press moves it there; its drags need no threshold. Writing a different value raises ValueChanged, too.
class Slider : public Selectable, public IPotentialDrag, public IDrag {
  DESCRIBED;

 public:
  float Value() const { return _value; }
  float Minimum() const { return _minimum; }
  float Maximum() const { return _maximum; }
  bool IsWhole() const { return _isWhole; }  // whole numbers only
  void SetValue(float value);
  void SetQuietly(float value);  // without an event
  void SetMinimum(float minimum);
  void SetMaximum(float maximum);
  void SetWhole(bool whole);
  float Share() const;  // from 0 to 1

  Ref<CanvasRect> Fill, Knob;  // each moves inside the rectangle above it
  Direction Way = Direction::LeftToRight;
  Event<float> ValueChanged;

  void OnPointerDown(const PointerPtr& event) override;
  void OnPotentialDrag(const PointerPtr& event) override;
  void OnDrag(const PointerPtr& event) override;
  void OnMove(const MovePtr& event) override;

 protected:
  void OnEnabled() override;

 private:
  float Allowed(float value) const;
  void KeepInRange();
  void Follow(const PointerPtr& event);
  void Show();
  float _value = 0, _minimum = 0, _maximum = 1;
  bool _isWhole = false;
  Vec2 _grip;  // where the finger holds the handle, from its middle
};

// How much of a content is seen, and where.
class ScrollBar : public Selectable, public IPotentialDrag, public IDrag {
  DESCRIBED;

 public:
  float Value() const { return _value; }  // 0 to 1
  float Size() const { return _size; }    // of the handle, as a share of the bar
  void SetValue(float value);
  void SetQuietly(float value);
  void SetSize(float size);

  Ref<CanvasRect> Knob;
  Direction Way = Direction::LeftToRight;
  Event<float> ValueChanged;

  void OnPointerDown(const PointerPtr& event) override;
  void OnPotentialDrag(const PointerPtr& event) override;
  void OnDrag(const PointerPtr& event) override;

 protected:
  void OnEnabled() override;

 private:
  std::optional<float> PlaceOf(const PointerPtr& event) const;
  void Show();
  float _value = 0, _size = 0.2f, _grip = 0;
};
