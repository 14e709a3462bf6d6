#pragma once
// ISceneObjectTrackingService: everything that a child can drag about in the open room, and who joins or leaves.
//
//   if (const auto tracking = CoreServices::Get<ISceneObjectTrackingService>()) tracking->Register(OwnObject());
#include <unordered_set>

#include "game/core/startup/initializer.h"
#include "object/event.h"
#include "scene/scene_object.h"

class ISceneObjectTrackingService {
 public:
  virtual ~ISceneObjectTrackingService() = default;
  Event<Ref<SceneObject>> SceneObjectRegistered, SceneObjectUnregistered;

  // Each object counts once.
  virtual void Register(SceneObject& object) = 0;
  virtual void Unregister(SceneObject& object) = 0;
};

class SceneObjectTrackingService : public Object, public ISceneObjectTrackingService {
 public:
  void Register(SceneObject& object) override {
    if (_trackedSceneObjects.insert(object.InstanceId()).second) SceneObjectRegistered(object);
  }
  void Unregister(SceneObject& object) override {
    if (_trackedSceneObjects.erase(object.InstanceId()) > 0) SceneObjectUnregistered(object);
  }

 private:
  std::unordered_set<int32_t> _trackedSceneObjects;
};

class SceneObjectTrackingServiceInitializer : public ScriptableInitializer {
 public:
  void Initialize() override;
};
