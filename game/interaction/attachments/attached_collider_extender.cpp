// AttachedColliderExtender: lets a finger touch things through what stands before them. Their boxes reach forward as
// far as that.
//
//   "AttachedColliderExtender": { "Collider": "Pane", "Anchors": ["Left", "Right"] }
#include <algorithm>

#include "game/scene/attachments/attachment_graph.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"
#include "scene/component.h"

class AttachedColliderExtender : public Component {
  DESCRIBED;

 protected:
  void OnStart() override;
  void OnDestroyed() override;

 private:
  struct Shape {
    Ref<IAttachment> Held;
    Ref<BoxCollider> Box;
    Vec3 Center, Size;  // as before
  };
  void OnAdded(Ref<IAnchor> anchor, Ref<IAttachment> attachment);
  void OnRemoved(Ref<IAnchor> anchor, Ref<IAttachment> attachment);
  void Extend(BoxCollider& box) const;

  Ref<BoxCollider> _collider;
  float _range = 5;  // metres towards the child
  std::vector<Ref<IAnchor>> _anchors;
  std::vector<Shape> _shapes;
};

TYPE(AttachedColliderExtender, "Vantor.VIX.Attachments.AttachedColliderExtender") {
  type.Base<Component>();
  type.Field("Collider", &AttachedColliderExtender::_collider);
  type.Field("Range", &AttachedColliderExtender::_range);
  type.Field("Anchors", &AttachedColliderExtender::_anchors);
}

void AttachedColliderExtender::OnStart() {
  for (const Ref<IAnchor>& anchor : _anchors) {
    if (!anchor) continue;
    anchor->AttachmentAdded.Add(this, &AttachedColliderExtender::OnAdded);
    anchor->AttachmentRemoved.Add(this, &AttachedColliderExtender::OnRemoved);
    for (const Ref<IAttachment>& held : anchor->Attachments()) OnAdded(anchor, held);
  }
}

void AttachedColliderExtender::OnDestroyed() {
  for (const Ref<IAnchor>& anchor : _anchors) {
    if (!anchor) continue;
    anchor->AttachmentAdded.Remove(this, &AttachedColliderExtender::OnAdded);
    anchor->AttachmentRemoved.Remove(this, &AttachedColliderExtender::OnRemoved);
  }
}

void AttachedColliderExtender::OnAdded(Ref<IAnchor>, Ref<IAttachment> attachment) {
  const Ref<SceneObject> root = attachment ? attachment->Root() : nullptr;
  if (!root || std::ranges::find(_shapes, attachment, &Shape::Held) != _shapes.end()) return;
  const Ref<BoxCollider> box = root->GetComponent<BoxCollider>();
  if (!box) return Log::Error("No BoxCollider found on attachment " + root->Name() + ". Verify prop setup.", this);
  _shapes.push_back({attachment, box, box->Center(), box->Size()});
  if (_collider) Extend(*box);
}

// Along its own axes: things are often turned round.
void AttachedColliderExtender::Extend(BoxCollider& box) const {
  constexpr float Before = 0.01f;
  const Pose& pose = box.OwnObject().WorldPose();
  const Vec3 center = pose.ToWorld(box.Center());
  const Vec3 probe = center - Vec3(0, 0, _range), face = _collider->ClosestPoint(probe);
  if (glm::distance(face, probe) < 1e-5f) return;
  Bounds grown{box.Center(), box.Size() / 2.0f};
  grown.Include(pose.ToLocal({center.x, center.y, face.z - Before}));
  box.SetCenter(grown.Center);
  box.SetSize(grown.Size());
}

void AttachedColliderExtender::OnRemoved(Ref<IAnchor>, Ref<IAttachment> attachment) {
  const auto shape = std::ranges::find(_shapes, attachment, &Shape::Held);
  if (shape == _shapes.end()) return;
  if (shape->Box) {
    shape->Box->SetCenter(shape->Center);
    shape->Box->SetSize(shape->Size);
  }
  _shapes.erase(shape);
}
