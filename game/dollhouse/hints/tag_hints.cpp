// ArrowHint: points at a place for whatever bears certain tags. OutlineHint gives the place's thing a rim instead.
//
//   "InnerHint": { "type": "ArrowHint", "HintPosition": ".", "Comparison": { "Tags": ["Towel"], "Mode": "Or" } }
#include "game/dollhouse/hints/hint.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/visuals/outlines/visual_handler.h"
#include "object/type.h"

class ArrowHint : public UIHint {
  DESCRIBED;

 public:
  bool IsCompatible(const SceneObject& held) override { return _comparison.AreTagsMatching(held); }

 private:
  TagComparison _comparison;
};

class OutlineHint : public IHint {
  DESCRIBED;

 public:
  bool IsCompatible(const SceneObject& held) override { return _visualHandler && _comparison.AreTagsMatching(held); }
  void DisplayHint() override { _visualHandler->SetOutlineColor(_outlineColor, true); }
  void RefreshHint() override {}
  void StopHint() override {
    if (_visualHandler) _visualHandler->EnableOutline(false, true);
  }

 private:
  Ref<VisualHandler> _visualHandler;
  TagComparison _comparison;
  InteractionColor _outlineColor = InteractionColor::Valid;
};

TYPE(ArrowHint, "Vantor.VIX.Hints.ArrowHint") {
  type.Base<UIHint>();
  type.Field("Comparison", &ArrowHint::_comparison);
}
TYPE(OutlineHint, "Vantor.VIX.Hints.OutlineHint") {
  type.Field("VisualHandler", &OutlineHint::_visualHandler);
  type.Field("Comparison", &OutlineHint::_comparison);
  type.Field("OutlineColor", &OutlineHint::_outlineColor);
}
