#pragma once
// ProxySpawnOperation: puts a thing into a layer of the open room.
//
//   _spawning = std::make_unique<ProxySpawnOperation>(ProxyDescriptor{{}, mug}, "Props");
//   _spawning->Position = spawnPoint->GetSettings().Position;
//   _spawning->Completed.Add(this, &Tray::OnSpawned);
//   _spawning->Execute();
//
// One that lives already is moved there; else a placeholder is made, whose content the probes load. Without an ID in
// the descriptor it is always a new one.
#include <string>

#include "game/scene/proxies/proxy_descriptor.h"
#include "loop/request.h"
#include "object/event.h"
#include "object/maths.h"

class ObjectProxy;

class IProxySpawnOperation {
 public:
  virtual ~IProxySpawnOperation() = default;
  Event<Ref<IProxySpawnOperation>, Ref<ObjectProxy>> Completed;  // no proxy: it failed, and the log says why
  Ref<SceneObject> Parent;                                       // none: it stands by itself
  Vec3 Position;  // in the world, whatever the parent, as is the rotation
  Quat Rotation;
  virtual void Execute() = 0;
};

class ProxySpawnOperation : public Object, public IProxySpawnOperation {
 public:
  ProxySpawnOperation(ProxyDescriptor descriptor, std::string layerID);
  ~ProxySpawnOperation() override;  // what has not come by then does not come
  void Execute() override;

 private:
  Ref<ObjectProxy> Living() const;
  void Move(ObjectProxy& proxy);
  void OnInstantiated();
  Ref<ObjectProxy> Take(SceneObject& made);

  ProxyDescriptor _descriptor;
  std::string _layerID;
  Request<Ref<SceneObject>> _making;
};
