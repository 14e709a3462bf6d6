#pragma once
// IDestructionService: takes a thing out of the room for good: thrown away, eaten, used up, too old.
//
//   CoreServices::Get<IDestructionService>()->HandleStackDestruction(tray);       // with all that stands on it
//
// It vanishes at once; what it leaves behind, its file and its place in the room's list, goes with it.
#include <unordered_set>

#include "game/core/startup/module_initializer.h"
#include "game/scene/tags/tag.h"

class SceneObject;

TAG_SET(DestructionTags, Indestructible);

// What becomes of a thing that is held over a zone.
enum class ObjectBehaviourInZoneFlags : int32_t { None = 0, Immobilize = 2, Shrink = 4 };
constexpr ObjectBehaviourInZoneFlags operator|(ObjectBehaviourInZoneFlags a, ObjectBehaviourInZoneFlags b) {
  return ObjectBehaviourInZoneFlags(int32_t(a) | int32_t(b));
}
constexpr bool operator&(ObjectBehaviourInZoneFlags a, ObjectBehaviourInZoneFlags b) {
  return (int32_t(a) & int32_t(b)) != 0;
}

// Where things are thrown away: a bin (interaction/bins). What it refuses falls beside it.
class IDestructionZone {
 public:
  virtual ~IDestructionZone() = default;
  Event<Ref<IDestructionZone>, Ref<SceneObject>> ZoneEntered, ZoneExited, ObjectDestroyed;

  virtual ObjectBehaviourInZoneFlags ObjectBehaviour() const = 0;
  virtual std::string ID() const = 0;
  virtual bool IsDestructible(const SceneObject& object) const = 0;
  virtual void EnterZone(SceneObject& object) = 0;  // it is held over it
  virtual void ExitZone(SceneObject& object) = 0;
  virtual void ObjectDroppedInZone(SceneObject& object) = 0;
};

class IDestructionService {
 public:
  virtual ~IDestructionService() = default;
  Event<Ref<SceneObject>, Ref<IDestructionZone>> ObjectDestroyed;  // once for each object, while it is still there

  // `preserveData`: it will come back as it was.
  virtual void HandleDestruction(SceneObject& object, bool preserveData, Ref<IDestructionZone> zone = {}) = 0;
  // With everything that stands on it, from the top down.
  virtual void HandleStackDestruction(SceneObject& root, Ref<IDestructionZone> zone = {}) = 0;
  // The same from the lowest thing below it that bears the tag: the plate goes with the cake.
  virtual void HandleTaggedBottomStackDestruction(SceneObject& root, const Tag& bottomAnchorTag,
                                                  Ref<IDestructionZone> zone = {}) = 0;

  // For whoever would react to it: it is about to go.
  virtual void MarkObjectToBeDestroyed(const SceneObject& object) = 0;
  virtual bool IsSceneObjectMarkedToBeDestroyed(const SceneObject& object) const = 0;
};

class DestructionService : public Object, public IDestructionService {
 public:
  void HandleDestruction(SceneObject& object, bool preserveData, Ref<IDestructionZone> zone) override;
  void HandleStackDestruction(SceneObject& root, Ref<IDestructionZone> zone) override;
  void HandleTaggedBottomStackDestruction(SceneObject& root, const Tag& bottomAnchorTag,
                                          Ref<IDestructionZone> zone) override;
  void MarkObjectToBeDestroyed(const SceneObject& object) override;
  bool IsSceneObjectMarkedToBeDestroyed(const SceneObject& object) const override;

 private:
  bool Refuses(Ref<IDestructionZone> zone, SceneObject& object);
  std::unordered_set<int32_t> _objectsMarkedToBeDestroyed;
};

class DestructionInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override;
};
