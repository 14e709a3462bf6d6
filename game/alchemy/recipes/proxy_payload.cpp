// ProxyPayload: a recipe's result of several things, which go their own ways: a cake and its empty tin. On the root of
// a template whose children are their placeholders.
//
//   { "components": { "CompositeObject": {}, "ProxyPayload": {} },
//     "children": { "Cake": { "extends": "props/baking/cake" },
//                   "Tin": { "extends": "props/pans/tin", "position": ... } } }
//
// What the recipe's input carried goes to each of them.
#include <algorithm>
#include <optional>

#include "authored/authoring.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/transfer.h"
#include "game/core/house_layers.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/spawning/coming_thing.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/things.h"
#include "game/visuals/tweens/landing.h"
#include "object/type.h"
#include "physics/physics.h"

class ProxyPayload : public Component, public ITransferOutput, public IGradualResult {
  DESCRIBED;

 public:
  void ProcessData(const std::shared_ptr<const TransferData>& data) override { _transferDatas.push_back(data); }
  bool IsComplete() const override { return _isComplete; }
  bool IsThere() const override {
    return std::ranges::any_of(_things, [](const ComingThing& thing) { return bool(thing.Thing()); });
  }
  void JoinRoom() override;
  void PutDown() override;

 protected:
  void OnWake() override {
    for (const Ref<ObjectProxy>& proxy : _proxies) _things.emplace_back(*proxy);
  }
  void OnStart() override { StartRoutine(Bring()); }

 private:
  Routine Bring();
  void KeepInRoom(SceneObject& thing) const;
  void Part();
  void Author(Authoring& authoring) { authoring.Default(_proxies, GetAllBelow<ObjectProxy>(Inactive::Include)); }

  std::string _layerID = AlchemyCombinationService::StageLayerID;
  std::vector<Ref<ObjectProxy>> _proxies;
  std::vector<ComingThing> _things;
  std::vector<std::shared_ptr<const TransferData>> _transferDatas;
  std::optional<Vec3> _whole;  // where they were one
  bool _isComplete = false;
};

TYPE(ProxyPayload, "Vantor.VIX.Proxies.ProxyPayload") {
  type.Base<Component>();
  type.Field("LayerID", &ProxyPayload::_layerID);
  type.Field("Proxies", &ProxyPayload::_proxies);
  type.Authoring(&ProxyPayload::Author);
}

// All are shown in the same frame.
Routine ProxyPayload::Bring() {
  for (const ComingThing& thing : _things) co_await thing.Loaded();
  for (const ComingThing& thing : _things) co_await thing.Ready();
  for (const ComingThing& thing : _things)
    if (thing.Thing()) HandOver(_transferDatas, *thing.Thing());
  Part();  // what they are made of still stands there, and hides them
  _isComplete = true;
}

void ProxyPayload::JoinRoom() {
  for (ComingThing& thing : _things) {
    const Ref<SceneObject> root = thing.Root();
    const bool hasPlace = root && !root->IsBelow(OwnObject());  // the surface where it appeared has taken it
    if (root && !hasPlace) root->SetParent({}, Keep::World);
    thing.Join(_layerID);
  }
  DestroyLater(OwnObject());
}

void ProxyPayload::PutDown() {
  for (const ComingThing& coming : _things) {
    const Ref<SceneObject> thing = coming.Thing();
    if (!thing) continue;
    KeepInRoom(*thing);
    const auto held = thing->GetComponent<DollhouseDragAndDroppable>();
    const Ref<IAnchor> holder = HolderOf(*thing);
    if (held && holder && holder->Root()->GetComponent<ISurface>() && !held->RestsHere())
      TakeOffThing(*thing);  // the table has caught it in the midst of a pan
    PutDownThing(*thing);
  }
  Part();
}

// The dish of a pie that is cut beside a wall would come down behind that.
void ProxyPayload::KeepInRoom(SceneObject& thing) const {
  constexpr float Lift = 0.05f;
  const Vec3 place = thing.Position(), up(0, Lift, 0);
  if (HolderOf(thing) || !_whole) return;
  const bool isOutside =
      place.z < 0 || Physics::Linecast(*_whole + up, place + up, {HouseLayers::Walls, Triggers::Skip});
  if (isOutside) thing.SetPosition({2 * _whole->x - place.x, place.y, 2 * _whole->z - place.z});
}

void ProxyPayload::Part() {
  std::vector<Ref<SceneObject>> things;
  for (const ComingThing& coming : _things)
    if (const Ref<SceneObject> thing = coming.Thing()) things.push_back(thing);
  if (!_whole) {
    _whole = Vec3();
    for (const Ref<SceneObject>& thing : things) *_whole += thing->Position() / float(things.size());
  }
  for (const Ref<SceneObject>& thing : things)
    if (const auto landing = thing->GetComponent<Landing>()) landing->PartFrom(*_whole);
}
