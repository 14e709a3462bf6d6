#pragma once
// Hotspot: a place that notices who comes near: first into its outer volume, then into the inner one.
//
//   "Hotspot": { "PlayerTag": "Camera", "EnterVolume": { "type": "SphereBoundingVolume", "Radius": 3 } }
//   _hotspot->Started.Add(this, &StageRegion::OnReached);
//
// A walk in and out tells Entered, Started, Ended, Entered, Exited, one in a frame. Whoever leaves must get farther
// away than where he came in, so that nobody who stands on the border comes and goes all the time.
#include <memory>

#include "game/core/time/state_machine.h"
#include "game/scene/tags/tag.h"
#include "game/scene/triggers/bounding_volume.h"
#include "scene/component.h"

class Authoring;

TAG_SET(HotspotsTags, Hotspot);

class Hotspot : public Component {
  DESCRIBED;

 public:
  Event<> Ended, Entered, Exited, Started;  // Exited also once when it wakes

 protected:
  void OnWake() override;

 private:
  bool IsNearestInside() const;
  bool IsAnyInside(const BoundingVolume& volume, float offset) const;
  void Author(Authoring& authoring);

  Tag _playerTag;
  std::unique_ptr<BoundingVolume> _startVolume = std::make_unique<SphereBoundingVolume>();
  std::unique_ptr<BoundingVolume> _enterVolume = std::make_unique<SphereBoundingVolume>();
  float _exitOffset = 1;
  StateMachine _stateMachine{this};
};
