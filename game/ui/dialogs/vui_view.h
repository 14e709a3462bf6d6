#pragma once
// VUIView: a screen drawn on a canvas. It hands its style to its widgets, and fingers reach it only while it is on top.
//
//   class SettingsView : public VUIView {
//     void OnViewLoaded(const FlowParameters& parameters) override {
//       VUIView::OnViewLoaded(parameters);
//       _isGrownUp = GetParameterValue<bool>("IS_GROWN_UP");
//     }
//   };
//
// Actions may give it a "STYLE" (or its path), and "CANVAS_RENDER_MODE" as a text.
#include "canvas/canvas.h"
#include "game/ui/buttons/ivui_button.h"
#include "game/ui/flow/view.h"
#include "game/ui/styles/vui_style_resource.h"

class VUIEventSystem;

// Stands beside the canvas of a screen, with a CanvasGroup for the touches.
class VUICanvas : public Component, public IVUIElement {
  DESCRIBED;

 public:
  bool IsTouchable() const;  // does nothing without a canvas group
  void SetTouchable(bool isTouchable);
  Ref<Camera> GetCamera() const;  // its own, else the GUI camera
  void SetDepth(float depth);
  void SetRenderMode(CanvasMode mode);
  void DestroyCamera();  // never the shared one

 protected:
  void OnWake() override;
  void OnEnabled() override;

 private:
  CanvasMode _renderModeOnEnable = CanvasMode::WorldSpace;
  Ref<Camera> _renderCamera;
};

class VUIView : public View {
  DESCRIBED;

 public:
  const Handle<VUIStyleResource>& Style() const { return _style; }
  void SetStyle(const Handle<VUIStyleResource>& style);  // of everything below that can be styled

  // Of the parameters that it was opened with; an absent one gives the type's default.
  template <class T>
  T GetParameterValue(std::string_view key) const {
    return Parameters().Get<T>(key);
  }

  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewOpened() override;
  void OnFocusGain() override;
  void OnFocusLost() override;

 protected:
  void OnWake() override;

 private:
  static Handle<VUIStyleResource> ParseStyleResource(const std::any* value);
  void SetReachable(bool isReachable);

  Handle<VUIStyleResource> _style;
  Ref<VUICanvas> _canvas;
  Ref<VUIEventSystem> _eventSystem;  // none: that of all screens
};
