// InvalidProxies: when the floor has loaded, things that are listed but have no record go: nobody knows where they
// stood. What has only come while it loaded has none yet: a cake that was done meanwhile, and its tin.
#include "game/core/services/core_services.h"
#include "game/persistence/records/record_store.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/theatre/stage_layer.h"
#include "object/type.h"

class InvalidProxies : public Component {
 protected:
  void OnEnabled() override {
    _stage = GetAbove<IStage>();
    if (_stage) _stage->Loaded.Add(this, &InvalidProxies::OnStageLoaded);
  }
  void OnDisabled() override {
    if (_stage) _stage->Loaded.Remove(this, &InvalidProxies::OnStageLoaded);
  }

 private:
  void OnStageLoaded() {
    _stage->Loaded.Remove(this, &InvalidProxies::OnStageLoaded);
    const Ref<StageLayer> props = _stage->TryGetLayerByID("Props").As<StageLayer>();
    if (!props) return;
    const std::vector<Ref<ObjectProxy>> proxies = props->Proxies();
    for (auto proxy = proxies.rbegin(); proxy != proxies.rend(); ++proxy) {
      if (!*proxy || (*proxy)->Parent() || !(*proxy)->GetData()->IsPersistent) continue;
      if (RecordStore::Exists(ObjectProxyData::GetFilePath((*proxy)->ID())) || !props->WasListed(**proxy)) continue;
      props->Remove(**proxy);
      (*proxy)->Destroy();
    }
  }

  Ref<IStage> _stage;
};

TYPE(InvalidProxies, "Vantor.VIX.InvalidProxies") { type.Base<Component>(); }
