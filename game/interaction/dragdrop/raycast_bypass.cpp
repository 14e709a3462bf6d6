// RaycastBypass, SizeRaycastBypass: things that a held one may be put behind, by its tags or by its size.
//
//   "RaycastBypass": { "TagsRequirement": ["Food"], "TagComparisonMode": "Or" }     // food is held through it
#include "game/interaction/dragdrop/drag_targets.h"
#include "game/interaction/placing/stack_boxes.h"
#include "game/scene/tags/tag_comparison.h"
#include "object/type.h"
#include "physics/collider.h"

class RaycastBypass : public Component, public IRaycastBypass {
  DESCRIBED;

 public:
  bool ShouldAttemptBypass(const SceneObject& dragged) const override {
    return TagsComparer::AreTagsMatching(_tagComparisonMode, _tagsRequirement, dragged);
  }
  bool TestOverlapWithBypass() const override { return _testOverlapWithBypass; }

 private:
  TagComparisonMode _tagComparisonMode = TagComparisonMode::Not;
  std::vector<Tag> _tagsRequirement;
  bool _testOverlapWithBypass = true;
};

class SizeRaycastBypass : public Component, public IRaycastBypass {
  DESCRIBED;

 public:
  bool ShouldAttemptBypass(const SceneObject& dragged) const override {
    const std::vector<Ref<Collider>> stack = CollidersInStack(dragged);
    if (stack.empty()) return false;
    const Vec3 size = BoundsOf(stack).Extents * 2.0f;
    return size.x <= _maxSize.x && size.y < _maxSize.y && size.z <= _maxSize.z;
  }
  bool TestOverlapWithBypass() const override { return _testOverlapWithBypass; }

 private:
  Vec3 _maxSize;
  bool _testOverlapWithBypass = false;
};

TYPE(RaycastBypass, "Vantor.VIX.DragAndDrop.RaycastBypass") {
  type.Base<Component>();
  type.Field("TagComparisonMode", &RaycastBypass::_tagComparisonMode);
  type.Field("TagsRequirement", &RaycastBypass::_tagsRequirement);
  type.Field("TestOverlapWithBypass", &RaycastBypass::_testOverlapWithBypass);
}
TYPE(SizeRaycastBypass, "Vantor.VIX.DragAndDrop.SizeRaycastBypass") {
  type.Base<Component>();
  type.Field("MaxSize", &SizeRaycastBypass::_maxSize);
  type.Field("TestOverlapWithBypass", &SizeRaycastBypass::_testOverlapWithBypass);
}
