// FloorHand: does by buttons what hands do in a room: it carries a thing about, puts it on another one, throws it away.
//
//   "FloorHand": { "Thing": "Mug", "Onto": "Plate", "Place": [0, 0.023, 0] },
//   "wire": [{ "on": "VUIButton.Released", "call": "FloorHand.Carry" }]
//
// It moves the thing itself, as a finger does. The placeholder has to follow.
#include "game/core/services/core_services.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/scene/things.h"
#include "object/type.h"
#include "scene/scenes.h"

class FloorHand : public Component {
  DESCRIBED;

 public:
  void Carry();
  void Bin();

 private:
  static Ref<SceneObject> Find(const std::string& name);
  std::string _thing;  // none: all props of the floor
  std::string _onto;   // none: the floor
  Vec3 _place;         // on that
};

Ref<SceneObject> FloorHand::Find(const std::string& name) {
  for (const Ref<ObjectProxy>& proxy : Scenes::FindAll<ObjectProxy>())
    if (proxy->Name() == name) return proxy->AssetInstance();
  return {};
}

void FloorHand::Carry() {
  const Ref<SceneObject> thing = Find(_thing), support = Find(_onto);
  if (!thing) return;
  TakeOffThing(*thing);
  thing->SetPosition(support ? support->WorldPose().ToWorld(_place) : _place);
  if (support) PutThingOnto(*thing, *support);
}

void FloorHand::Bin() {
  const Ref<ITheatreService> theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStageLayer> props = theatre ? theatre->TryGetLayerByID("Props") : nullptr;
  if (!props) return;
  for (const Ref<ObjectProxy>& proxy : Scenes::FindAll<ObjectProxy>()) {
    const bool isMeant = _thing.empty() ? bool(props->TryGetProxyByID(proxy->ID().Value())) : proxy->Name() == _thing;
    if (isMeant && proxy->AssetInstance())
      CoreServices::Get<IDestructionService>()->HandleStackDestruction(*proxy->AssetInstance());
  }
}

TYPE(FloorHand, "Vantor.Workbench.FloorHand") {
  type.Base<Component>();
  type.Field("Thing", &FloorHand::_thing);
  type.Field("Onto", &FloorHand::_onto);
  type.Field("Place", &FloorHand::_place);
  type.Method("Carry", &FloorHand::Carry);
  type.Method("Bin", &FloorHand::Bin);
}
