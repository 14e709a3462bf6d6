// Keep parts of the notice in proportion. They set the height alone; what they stand on must not be stretched in it.
#include "canvas/canvas_rect.h"
#include "object/type.h"
#include "render/screen.h"

// Higher on an upright screen, by as much as that is higher than wide.
class AspectRatioHeightScaler : public Component {
 protected:
  void OnWake() override {
    const Vec2 screen = Screen::Size();
    const Ref<CanvasRect> own = GetComponent<CanvasRect>();
    if (own && screen.x < screen.y) own->SetSizeDelta({0, own->SizeDelta().y * screen.y / screen.x});
  }
};

// A part of its container's height.
class RelativeHeightScaler : public Component, public ISizeListener {
  DESCRIBED;

 public:
  void OnSizeChanged() override {
    CanvasRect& own = CanvasRect::Of(OwnObject());
    if (_container) own.SetSizeDelta({own.SizeDelta().x, _fractionOfContainer * _container->SizeDelta().y});
  }

 protected:
  void OnEnabled() override { OnSizeChanged(); }

 private:
  Ref<CanvasRect> _container;
  float _fractionOfContainer = 1;
};

// As high as what it stands in.
class UIScaleToParent : public Component, public ISizeListener {
 public:
  void OnSizeChanged() override {
    CanvasRect& own = CanvasRect::Of(OwnObject());
    if (const Ref<CanvasRect> above = own.Above()) own.SetSizeDelta({own.SizeDelta().x, above->SizeDelta().y});
  }

 protected:
  void OnEnabled() override { OnSizeChanged(); }
};

TYPE(AspectRatioHeightScaler, "Vantor.Legal.UI.AspectRatioHeightScaler") { type.Base<Component>(); }
TYPE(RelativeHeightScaler, "Vantor.Legal.UI.RelativeHeightScaler") {
  type.Base<Component>();
  type.Field("Container", &RelativeHeightScaler::_container);
  type.Field("FractionOfContainer", &RelativeHeightScaler::_fractionOfContainer).NonNegative();
}
TYPE(UIScaleToParent, "Vantor.Legal.UI.UIScaleToParent") { type.Base<Component>(); }
