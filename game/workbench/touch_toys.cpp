// The smallest widgets that there can be: SlidingToy goes along with a finger, on one axis or on all, and TappedToy
// only hears that it was touched.
//
//   "BoxCollider": {}, "SlidingToy": { "Axis": "XAxis" }
#include <memory>

#include "game/touch/components/touchable_components.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/event.h"
#include "object/type.h"
#include "render/camera.h"

class SlidingToy : public Component, public ITouchable {
  DESCRIBED;

 public:
  Event<> LetGo;
  bool OnTouchBegan(const TouchEvent&) override { return true; }
  void OnTouchMoved(const TouchEvent&) override {}
  void OnTouchEnded(const TouchEvent&) override { LetGo(); }

 protected:
  void OnStart() override {
    _touch = std::make_unique<DraggableComponent>(*this, CameraManager::Instance().GUICamera());
    _touch->Axis = _axis;
    _touch->RegisterTouchComponent(TouchPriority::Interface6);
  }

 private:
  DragAxis _axis = DragAxis::AllAxis;
  std::unique_ptr<DraggableComponent> _touch;
};

class TappedToy : public Component, public ITappable {
  DESCRIBED;

 public:
  Event<> Tapped;
  bool OnTapped(const TouchEvent&) override {
    Tapped();
    return true;
  }

 protected:
  void OnStart() override {
    _touch = std::make_unique<TappableComponent>(*this);
    _touch->RegisterTouchComponent(TouchPriority::Interface6);
  }

 private:
  std::unique_ptr<TappableComponent> _touch;
};

TYPE(SlidingToy, "Vantor.Workbench.SlidingToy") {
  type.Base<Component>();
  type.Field("Axis", &SlidingToy::_axis);
  type.Event("LetGo", &SlidingToy::LetGo);
}
TYPE(TappedToy, "Vantor.Workbench.TappedToy") {
  type.Base<Component>();
  type.Event("Tapped", &TappedToy::Tapped);
}
