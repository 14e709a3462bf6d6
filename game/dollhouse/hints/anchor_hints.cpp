// AnchorHint: a free place takes what a finger holds: a hook, the slot of a rack. SizeAnchorHint asks too whether it
// fits in, with all that is stacked on it.
//
//   "InnerHint": { "type": "AnchorHint", "Anchor": "..", "UIHintHandler": { "HintAssetReference": "UI/Hints/Here" } }
#include "game/dollhouse/hints/hint.h"
#include "game/interaction/placing/stack_boxes.h"
#include "game/scene/attachments/attachment_graph.h"
#include "object/type.h"

class AnchorHint : public UIHint {
  DESCRIBED;

 public:
  bool IsCompatible(const SceneObject& held) override {
    const auto thing = held.GetComponent<IAttachment>();
    return thing && _anchor && _anchor->IsAttachable(*thing);
  }

 protected:
  Ref<SceneObject> Place() const override {
    const Ref<SceneObject> own = UIHint::Place();
    return own || !_anchor ? own : _anchor->Root();
  }

 private:
  Ref<IAnchor> _anchor;
};

class SizeAnchorHint : public AnchorHint {
  DESCRIBED;

 public:
  bool IsCompatible(const SceneObject& held) override {
    if (!AnchorHint::IsCompatible(held)) return false;
    const Vec3 size = BoundsOf(CollidersInStack(held)).Size();
    return size.y > 0 && size.x <= _maxSize.x && size.y < _maxSize.y && size.z <= _maxSize.z;
  }

 private:
  Vec3 _maxSize;  // in the room
};

TYPE(AnchorHint, "Vantor.VIX.Hints.AnchorHint") {
  type.Base<UIHint>();
  type.Field("Anchor", &AnchorHint::_anchor);
}
TYPE(SizeAnchorHint, "Vantor.VIX.Hints.SizeAnchorHint") {
  type.Base<AnchorHint>();
  type.Field("MaxSize", &SizeAnchorHint::_maxSize);
}
