// ProxyPayload: a recipe's result of several things, which go their own ways: a cake and its empty tin. On the root of
// a template whose children are their placeholders.
//
//   { "components": { "CompositeObject": {}, "ProxyPayload": {} },
//     "children": { "Cake": { "extends": "props/baking/cake" }, "Tin": { "extends": "props/pans/tin", "position": ... }
//     } }
//
// What the recipe's input carried goes to each of them.
#include <algorithm>

#include "authored/authoring.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/transfer.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/drag_and_droppable.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/theatre/theatre_service.h"
#include "object/type.h"

class ProxyPayload : public Component, public ITransferOutput, public IGradualResult {
  DESCRIBED;

 public:
  void ProcessData(const std::shared_ptr<const TransferData>& data) override { _transferDatas.push_back(data); }
  bool IsComplete() const override { return _isComplete; }
  bool IsThere() const override { return !_proxies.empty(); }
  void JoinRoom() override;
  void PutDown() override;

 protected:
  void OnWake() override {
    for (const Ref<ObjectProxy>& proxy : _proxies) proxy->SetIsPersistent(false);
  }
  void OnStart() override { StartRoutine(Bring()); }

 private:
  Routine Bring();
  bool AreLoaded() const {
    return std::ranges::all_of(_proxies, [](auto& proxy) { return !proxy || proxy->IsLoaded(); });
  }
  bool AreShown() const {
    return std::ranges::all_of(_proxies, [](auto& proxy) {
      const Ref<SceneObject> thing = proxy ? proxy->AssetInstance() : nullptr;
      return !thing || thing->IsActive();
    });
  }
  void Author(Authoring& authoring) { authoring.Default(_proxies, GetAllBelow<ObjectProxy>(Inactive::Include)); }

  std::string _layerID = AlchemyCombinationService::StageLayerID;
  std::vector<Ref<ObjectProxy>> _proxies;
  std::vector<std::shared_ptr<const TransferData>> _transferDatas;
  bool _isComplete = false;
};

TYPE(ProxyPayload, "Vantor.VIX.Proxies.ProxyPayload") {
  type.Base<Component>();
  type.Field("LayerID", &ProxyPayload::_layerID);
  type.Field("Proxies", &ProxyPayload::_proxies);
  type.Authoring(&ProxyPayload::Author);
}

Routine ProxyPayload::Bring() {
  for (const Ref<ObjectProxy>& proxy : _proxies) {
    proxy->SetIsAutonomous(true);
    proxy->LoadAssets();
  }
  RoutineWait loaded = Until([this] { return AreLoaded(); });
  co_await loaded;
  // What can't be loaded would stay in the room for good, unseen.
  std::erase_if(_proxies, [](const Ref<ObjectProxy>& proxy) {
    if (proxy && proxy->AssetInstance()) return false;
    if (proxy) DestroyLater(proxy->OwnObject());
    return true;
  });
  for (const Ref<ObjectProxy>& proxy : _proxies) {
    const Ref<SceneObject> thing = proxy ? proxy->AssetInstance() : nullptr;
    if (!thing) continue;
    if (const auto held = thing->GetComponent<DragAndDroppable>()) held->Cancel();
    proxy->Activate();
  }
  RoutineWait shown = Until([this] { return AreShown(); });
  co_await shown;
  for (const Ref<ObjectProxy>& proxy : _proxies) {
    const Ref<SceneObject> thing = proxy ? proxy->AssetInstance() : nullptr;
    const auto composite = thing ? thing->GetComponent<CompositeObject>() : nullptr;
    const auto output = composite ? composite->GetCachedComponent<ITransferOutput>() : nullptr;
    if (output)
      for (const auto& data : _transferDatas) output->ProcessData(data);
  }
  _isComplete = true;
}

void ProxyPayload::JoinRoom() {
  const auto theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStageLayer> layer = theatre ? theatre->TryGetLayerByID(_layerID) : nullptr;
  for (const Ref<ObjectProxy>& proxy : _proxies) {
    if (!proxy) continue;
    const bool hasPlace = !proxy->OwnObject().IsBelow(OwnObject());  // the surface where it appeared has taken it
    if (!hasPlace) proxy->OwnObject().SetParent({}, Keep::World);
    proxy->SetIsPersistent(true);
    proxy->SetDirty(true, true);
    if (!hasPlace && layer) layer->Add(*proxy);
  }
  DestroyLater(OwnObject());
}

void ProxyPayload::PutDown() {
  for (const Ref<ObjectProxy>& proxy : _proxies)
    if (proxy && proxy->AssetInstance()) PutDownThing(*proxy->AssetInstance());
}
