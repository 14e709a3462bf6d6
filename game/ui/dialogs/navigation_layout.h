#pragma once
#include "assets/template.h"
#include "canvas/selectable.h"
#include "game/ui/layout/canvas_element_events.h"

// Leads arrow keys and remote controls through a screen, whose widgets it links anew whenever they have been laid out.
// The first arrow chooses the first widget; a frame shows which one is chosen, until a finger comes.
class NavigationLayout : public Component {
 public:
  virtual void UpdateNavigationLinks() = 0;
  void Initialize(Ref<CanvasElementEvents> events);

 protected:
  void OnStart() override { Initialize(GetComponent<CanvasElementEvents>()); }
  void OnLateUpdate() override;
  void OnDestroyed() override;

  virtual Ref<Selectable> First() const { return {}; }  // none: the screen chooses by itself
  virtual void OnChosen(Selectable& /*widget*/) {}

  Handle<Template> _frame;  // laid around what is chosen

 private:
  void OnLayout() { UpdateNavigationLinks(); }
  bool IsInFront() const;
  void Frame(Ref<SceneObject> chosen);

  Ref<CanvasElementEvents> _canvasElementEvents;
  Ref<SceneObject> _framed, _shownFrame;
};
