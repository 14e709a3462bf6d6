#pragma once
#include "canvas/canvas.h"
#include "object/event.h"

// Tells when its part of a canvas has been laid out and is ready to be drawn.
class CanvasElementEvents : public Component, public ICanvasElement {
 public:
  Event<> Rebuilt, LayoutCompleted, GraphicUpdateCompleted;
  void ForceRebuild();  // the layout now, and the events in the next canvas step

 protected:
  void OnEnabled() override { Canvas::Queue(*this); }
  void OnDisabled() override { Canvas::Unqueue(*this); }
  void OnRebuilt() override { Rebuilt(); }
  void OnLayoutCompleted() override { LayoutCompleted(); }
  void OnGraphicsCompleted() override { GraphicUpdateCompleted(); }
};
