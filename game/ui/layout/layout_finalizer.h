#pragma once
// LayoutFinalizer: for screens whose layout never changes again. After the first pass it switches off what laid them
// out.
#include "game/ui/layout/canvas_element_events.h"

enum class LayoutComponentMask : int32_t {
  None = 0,
  AspectRatioFitter = 1,
  CanvasScalar = 2,
  ContentSizeFitter = 4,
  LayoutElement = 8,
  LayoutGroup = 16,
  Default = INT32_MAX
};

class LayoutFinalizer : public Component {
  DESCRIBED;

 public:
  void FinalizeLayout();

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  template <class T>
  void SwitchOff(LayoutComponentMask kind);

  LayoutComponentMask _componentsMask = LayoutComponentMask::Default;
  bool _includeChildren = false, _includeSelf = true;
  Ref<CanvasElementEvents> _canvasElementEvents;
};
