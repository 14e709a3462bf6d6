#pragma once
// Small parts that fit a screen to the device. They stand beside what they fit.
#include "canvas/canvas.h"
#include "canvas/layout.h"
#include "object/event.h"

// The part of the picture that screens are laid out in, in units of the GUI camera, whose middle is (0, 0).
namespace ScreenUtility {
float ScreenWidth();
float ScreenHeight();
inline float HalfScreenWidth() { return ScreenWidth() / 2; }
inline float HalfScreenHeight() { return ScreenHeight() / 2; }
bool IsPointOnScreen(Vec3 point, float edgeBuffer = 0);
void UpdateDimensions();  // they are measured once
}  // namespace ScreenUtility

// Keeps everything below it clear of notches and round corners, and together in the middle of very wide or high
// windows.
class SafeAreaPadding : public Component {
  DESCRIBED;

 public:
  void Apply();

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Vec2 _tallest{4, 3}, _widest{20, 9};  // shapes that are filled
};

enum class ScreenOrientation { Landscape = 0, Portrait = 1 };

// Larger or smaller when the screen is held one way.
class OrientationSpecificScaler : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;

 private:
  ScreenOrientation _orientation = ScreenOrientation::Landscape;
  Vec3 _scale{1};
};

// Shares the width of a rectangle out to the columns of the grid beside it.
class GridLayoutGroupScaler : public Component, public ISizeListener {
  DESCRIBED;

 public:
  void UpdateCellSize();
  void OnSizeChanged() override { UpdateCellSize(); }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Ref<CanvasRect> _parentRectTransform;
  Vec2 _initialCellSize, _initialSpacing;
};

enum class CameraTypes { Main = 0, GUI = 1 };

// Shows the canvas beside it through one of the two cameras that live for the whole run.
class VantorUICanvasSetup : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override;

 private:
  CameraTypes _cameraToAttachTo = CameraTypes::GUI;
};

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
