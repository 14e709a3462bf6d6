#include "game/scene/spawning/proxy_spawn_operation.h"

#include "assets/template.h"
#include "game/core/services/core_services.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/theatre/theatre_service.h"
#include "object/log.h"

ProxySpawnOperation::ProxySpawnOperation(ProxyDescriptor descriptor, std::string layerID)
    : _descriptor(std::move(descriptor)), _layerID(std::move(layerID)) {}

ProxySpawnOperation::~ProxySpawnOperation() { _making.Release(); }

Ref<ObjectProxy> ProxySpawnOperation::Living() const {
  return SerializableGuid::IsNullOrEmpty(_descriptor.ID) ? Ref<ObjectProxy>()
                                                         : ObjectProxy::TryGetInstance(*_descriptor.ID);
}

void ProxySpawnOperation::Execute() {
  if (const Ref<ObjectProxy> living = Living()) return Move(*living);
  _making = _descriptor.PrefabReference.Instantiate({.Parent = Parent, .Position = Position, .Rotation = Rotation});
  if (!_making.IsValid()) return OnInstantiated();
  _making.Completed().Add(this, &ProxySpawnOperation::OnInstantiated);
}

void ProxySpawnOperation::Move(ObjectProxy& proxy) {
  const Ref<SceneObject> content = proxy.IsLoaded() ? proxy.AssetInstance() : Ref<SceneObject>();
  SceneObject& moved = content ? *content : proxy.OwnObject();
  moved.SetParent(Parent, Keep::World);
  moved.SetPosition(Position);
  moved.SetRotation(Rotation);
  if (!content) proxy.SaveData();
  Completed(this, proxy);
}

void ProxySpawnOperation::OnInstantiated() {
  const Request<Ref<SceneObject>> making = std::exchange(_making, {});
  if (const Ref<ObjectProxy> living = Living()) {  // somebody else has called it meanwhile
    making.Release();
    return Move(*living);
  }
  const Ref<SceneObject> made = making.Result();
  if (!made)
    Log::Error("Nothing can be made of " + _descriptor.PrefabReference.Text().value_or("an empty reference") +
               (making.Error() ? ": " + ErrorText(making.Error()) : ""));
  Completed(this, made ? Take(*made) : Ref<ObjectProxy>());
}

Ref<ObjectProxy> ProxySpawnOperation::Take(SceneObject& made) {
  const Ref<ObjectProxy> proxy = made.GetComponent<ObjectProxy>();
  if (!proxy) {
    Log::Error(made.Name() + " is not the placeholder of a thing");
    return {};
  }
  proxy->SetPrefabReference(_descriptor.PrefabReference);
  proxy->SetID(SerializableGuid::IsNullOrEmpty(_descriptor.ID) ? SerializableGuid::NewGuid() : *_descriptor.ID);
  const Ref<ITheatreService> theatre = CoreServices::Get<ITheatreService>();
  if (const Ref<IStageLayer> layer = theatre ? theatre->TryGetLayerByID(_layerID) : nullptr) layer->Add(*proxy);
  return proxy;
}
