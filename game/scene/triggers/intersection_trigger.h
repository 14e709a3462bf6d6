#pragma once
// IntersectionTrigger: tells who comes into the volume of its own object's colliders, who stays and who leaves.
//
//   "IntersectionTrigger": { "LayerMask": ["Touchable"], "EventMask": ["Entered", "Exited"] }
//   _volume->Entered.Add(this, &ProximityZone::OnEntered);        // the trigger, and the other collider's object
//
// An object with two colliders comes and leaves twice. What happens while it is switched off is noted, not told.
// IntersectionTrigger2D is the same for screens.
#include <vector>

#include "object/event.h"
#include "physics/listeners.h"
#include "scene/component.h"

class Authoring;
class Collider;
class Collider2D;

enum class IntersectionTriggerEventFlags : int32_t { None = 0, Entered = 2, Exited = 4, Updated = 8 };

// What both kinds share.
template <class Self, class Shape>
class VolumeTrigger : public Component {
  DESCRIBED;

 public:
  Event<Ref<Self>, Ref<SceneObject>> Entered, Exited, Updated;  // the last one in every physics step
  using Flags = IntersectionTriggerEventFlags;
  Flags EventMask = Flags::None;

  std::vector<::Bounds> Bounds() const;  // of its own colliders, in the world
  bool Contains(Vec3 point) const;       // one of these boxes does, whatever the shapes

 protected:
  using Told = decltype(Entered);
  bool IsWatched(const Shape& other) const;
  void Enter(Shape& other);
  void Stay(Shape& other);
  void Leave(Shape& other);
  void Author(Authoring& authoring);

  std::vector<Ref<Shape>> _colliders;

 private:
  void Raise(Flags kind, const Told& event, const Shape& other);
  bool ShouldRaiseEvents();

  std::vector<Ref<Shape>> _contents;
  LayerMask _layerMask{0};
  bool _isDynamic = false;  // its own moves keep no event back
  uint32_t _toldPose = 0;
  float _lastMove = -1;
};

class IntersectionTrigger : public VolumeTrigger<IntersectionTrigger, Collider>, public IContactListener {
  DESCRIBED;

 protected:
  void OnContactBegan(Collider& other) override;
  void OnContactStayed(Collider& other) override;
  void OnContactEnded(Collider& other) override;

 private:
  bool Overlaps(const Collider& other) const;
};

class IntersectionTrigger2D : public VolumeTrigger<IntersectionTrigger2D, Collider2D>, public IContactListener2D {
  DESCRIBED;

 protected:
  void OnContactBegan(Collider2D& other) override;
  void OnContactStayed(Collider2D& other) override { Stay(other); }
  void OnContactEnded(Collider2D& other) override;
};
