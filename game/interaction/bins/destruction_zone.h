#pragma once
// DestructionZone: a bin. It stands beside the collider that a finger meets, or on a picture on the screen.
//
//   "DestructionZone": { "Tags": ["Indestructible", "Character"] }                     // takes all but these
//
// What is held over it shrinks away; drawn off again it grows back; let go there it is gone, with all that stands on
// it.
#include <map>
#include <memory>
#include <set>

#include "game/scene/destruction/destruction_service.h"
#include "game/scene/tags/tag_comparison.h"
#include "scene/component.h"

class DestructionHandler;

class DestructionZone : public Component, public IDestructionZone {
  DESCRIBED;

 public:
  DestructionZone();
  ~DestructionZone() override;

  // The first thing has come over it; the last one has left it, or is gone.
  Event<Ref<IDestructionZone>, Ref<SceneObject>> ZoneActivated, ZoneDeactivated;

  ObjectBehaviourInZoneFlags ObjectBehaviour() const override { return _objectBehaviourInZone; }
  std::string ID() const override { return _id.empty() ? OwnObject().Name() : _id; }
  bool IsDestructible(const SceneObject& object) const override;
  void EnterZone(SceneObject& object) override;
  void ExitZone(SceneObject& object) override;
  void ObjectDroppedInZone(SceneObject& object) override;

 protected:
  void OnDestroyed() override;

 private:
  void Leave(SceneObject& object);

  std::string _id;
  bool _validateStackDestructibility = true;  // all that stands on a thing has to fit too
  std::vector<Tag> _tags;
  TagComparisonMode _tagComparisonMode = TagComparisonMode::Not;
  ObjectBehaviourInZoneFlags _objectBehaviourInZone =
      ObjectBehaviourInZoneFlags::Immobilize | ObjectBehaviourInZoneFlags::Shrink;
  float _scaleDuration = 0.5f;  // seconds

  std::map<int32_t, std::unique_ptr<DestructionHandler>> _handlers;  // of things in it, and of those that grow back
  std::set<int32_t> _objectsWithinZone;
};
