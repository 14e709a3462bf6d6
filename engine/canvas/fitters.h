#pragma once
// Components that size their own rectangle, or their canvas.
#include "canvas/layout.h"

class Canvas;

enum class Fit { Free, Minimum, Preferred };

// As large as its content wants to be.
class SizeFitter : public Component, public ILayoutController {
  DESCRIBED;

 public:
  Fit Horizontal() const { return _fit[0]; }
  Fit Vertical() const { return _fit[1]; }
  void SetHorizontal(Fit fit) { Layout::Set(_fit[0], fit, *this); }
  void SetVertical(Fit fit) { Layout::Set(_fit[1], fit, *this); }
  void Arrange(Axis axis) override;
  bool FollowsContent() const override { return true; }

 protected:
  void OnEnabled() override { Layout::Changed(*this); }

 private:
  Fit _fit[2] = {Fit::Free, Fit::Free};
};

enum class AspectRule { WidthRules, HeightRules, InsideParent, AroundParent };

// Keeps the ratio of width to height.
class AspectFitter : public Component, public ILayoutController {
  DESCRIBED;

 public:
  AspectRule Rule() const { return _rule; }
  float Ratio() const { return _ratio; }
  void SetRule(AspectRule rule) { Layout::Set(_rule, rule, *this); }
  void SetRatio(float ratio) { Layout::Set(_ratio, ratio, *this); }
  void Arrange(Axis axis) override;
  bool FollowsContent() const override { return _rule == AspectRule::WidthRules || _rule == AspectRule::HeightRules; }

 protected:
  void OnEnabled() override { Layout::Changed(*this); }

 private:
  AspectRule _rule = AspectRule::WidthRules;
  float _ratio = 1;
};

// Stands beside a canvas that fills the screen, and scales it so that a layout made for one size suits all.
class ScreenScaler : public Component {
  DESCRIBED;

 public:
  Vec2 ReferenceSize{1280, 720};
  Vec2 UprightSize{};     // instead, on screens that are higher than wide; left out: the same
  float Match = 0;        // 0: the widths agree, 1: the heights
  bool ShowsAll = false;  // one of them does, so that the whole layout is seen on every screen
  void Apply();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};
