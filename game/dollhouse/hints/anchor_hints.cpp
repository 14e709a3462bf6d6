// AnchorHint: a free place takes what a finger holds: a hook, the slot of a rack. SizeAnchorHint asks too whether it
// fits in, with all that is stacked on it.
//
//   "InnerHint": { "type": "AnchorHint", "Anchor": "..", "UIHintHandler": { "HintAssetReference": "UI/Hints/Here" } }
#include <algorithm>

#include "game/dollhouse/hints/hint.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "object/type.h"
#include "physics/collider.h"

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
    const Vec3 size = SizeOfStack(held);
    return size.y > 0 && size.x <= _maxSize.x && size.y < _maxSize.y && size.z <= _maxSize.z;
  }

 private:
  static Vec3 SizeOfStack(const SceneObject& thing) {
    std::vector<Ref<Collider>> colliders = thing.GetComponents<Collider>();
    for (const Ref<IAttachment>& above : AttachmentsExtensions::GetChildren(*thing.GetComponent<IAttachment>(), true))
      std::ranges::copy(above->Root()->GetComponents<Collider>(), std::back_inserter(colliders));
    if (colliders.empty()) return {};
    Bounds stack = colliders.front()->WorldBounds();
    for (const Ref<Collider>& collider : colliders) stack.Include(collider->WorldBounds());
    return stack.Size();
  }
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
