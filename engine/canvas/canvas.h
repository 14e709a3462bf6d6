#pragma once
// Canvas: shows a tree of rectangles, on the screen or in the room.
//
//   SceneObject& screen = SceneObject::Create("Menu");
//   screen.AddComponent<Canvas>().SetMode(CanvasMode::ScreenSpaceCamera);
//   screen.AddComponent<CanvasRaycaster>();                  // fingers reach what it shows
//
// Below a canvas the later of two things is drawn over the earlier. For a camera a canvas is one transparent thing
// among others: sorting layer, order, then the depth of its object count. A canvas below another one goes with it,
// unless it has an order of its own.
#include <memory>
#include <vector>

#include "canvas/canvas_rect.h"
#include "render/draw_list.h"

class CanvasPainter;

enum class CanvasMode {
  ScreenSpaceOverlay,  // over everything; units are pixels, counted from the lower left
  ScreenSpaceCamera,   // fills the view of its camera; without one, as an overlay
  WorldSpace           // stands as authored
};

// Is told about the canvas step that follows its queueing, once.
struct ICanvasElement {
  virtual ~ICanvasElement() = default;
  virtual void OnRebuilt() {}            // its own rectangle is laid out
  virtual void OnLayoutCompleted() {}    // all are
  virtual void OnGraphicsCompleted() {}  // and everything is ready to be drawn
};

class Canvas : public Component, public IDrawn, public IOverlay {
  DESCRIBED;

 public:
  Canvas();
  ~Canvas() override;

  CanvasMode Mode() const { return _mode; }
  void SetMode(CanvasMode mode);
  // Fills its view, or, in the world, sees what fingers touch there; then none means the main camera.
  Ref<Camera> WorldCamera() const { return _camera; }
  void SetWorldCamera(Ref<Camera> camera);
  float PlaneDistance() const { return _planeDistance; }
  void SetPlaneDistance(float distance);
  float ScaleFactor() const { return _scaleFactor; }  // pixels a unit; see ScreenScaler
  void SetScaleFactor(float factor);
  int SortLayer() const { return _sortLayer; }
  int SortOrder() const { return _sortOrder; }
  void SetSortLayer(int layer) { _sortLayer = layer; }
  void SetSortOrder(int order) { _sortOrder = order; }
  bool HasOwnOrder() const { return _hasOwnOrder; }  // false: one below another goes with that
  void SetOwnOrder(bool has);

  bool IsOverlay() const;           // as it is shown now
  Canvas& Top() const;              // the outermost one
  Ref<Camera> EventCamera() const;  // by which fingers find what it shows; none for an overlay
  Rect PixelArea() const;           // that it fills, on the screen
  float PixelsPerUnit() const;      // how large its units are shown

  static Ref<Canvas> Above(const SceneObject& object);  // the nearest, on the object itself or above it

  // The canvas step: layout, then graphics. It runs once a frame after the last destruction; UpdateAll runs it now.
  static void UpdateAll();
  static void Queue(ICanvasElement& element);
  static void Unqueue(ICanvasElement& element);

  // For components below: something was added, removed, moved in order, switched, faded or masked.
  static void TreeChanged(const SceneObject& object);

  // What is drawn, in order, as the last walk over the tree found it.
  CanvasPainter& Painter() { return *_painter; }
  // Takes in what has changed since, without laying out anything.
  void Refresh();

  void Collect(DrawList& list, const Camera& camera) override;
  void CollectOverlay(DrawList& list) override;

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Fit();  // its rectangle to the screen
  bool IsPartOfAnother() const;
  friend class Graphic;
  static void Fading(Ref<Graphic> graphic);
  friend struct CanvasStep;

  CanvasMode _mode = CanvasMode::ScreenSpaceOverlay;
  Ref<Camera> _camera;
  float _planeDistance = 100, _scaleFactor = 1;
  int _sortLayer = 0, _sortOrder = 0;
  bool _hasOwnOrder = false;
  std::unique_ptr<CanvasPainter> _painter;
};

// Fades, disables or lets fingers through everything below it. Each holds only if all groups above agree.
class CanvasGroup : public Component {
  DESCRIBED;

 public:
  float Alpha() const { return _alpha; }  // 0: not drawn, but still touched
  bool Interactable() const { return _interactable; }
  bool BlocksRaycasts() const { return _blocksRaycasts; }
  void SetAlpha(float alpha);
  void SetInteractable(bool interactable);
  void SetBlocksRaycasts(bool blocks);

  static bool AllowsInteraction(const SceneObject& object);  // all groups from here upwards do
  static void TellBelow(const SceneObject& top);             // that the groups above them may be other ones

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  float _alpha = 1;
  bool _interactable = true, _blocksRaycasts = true;
};

// Hears inside the call when a group above has changed.
struct IGroupListener {
  virtual ~IGroupListener() = default;
  virtual void OnGroupChanged() = 0;
};

// Cuts off what stands out of its rectangle, for the eye and for fingers. They nest.
class RectMask : public Component {
 protected:
  void OnEnabled() override;
  void OnDisabled() override;
};

// The same with the shape of the graphic beside it.
class ShapeMask : public Component {
  DESCRIBED;

 public:
  bool ShowGraphic() const { return _showGraphic; }
  void SetShowGraphic(bool show);

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  bool _showGraphic = true;
};
