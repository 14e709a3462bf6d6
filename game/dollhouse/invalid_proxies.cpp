// InvalidProxies: when the floor has loaded, things that are listed but have no record go: nobody knows where they
// stood.
#include "game/core/services/core_services.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/proxies/record_store.h"
#include "game/scene/theatre/theatre_service.h"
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
    const Ref<IStageLayer> props = _stage->TryGetLayerByID("Props");
    if (!props) return;
    const std::vector<Ref<ObjectProxy>> proxies = props->Proxies();
    for (auto proxy = proxies.rbegin(); proxy != proxies.rend(); ++proxy) {
      if (!*proxy || (*proxy)->Parent() || !(*proxy)->GetData()->IsPersistent) continue;
      if (RecordStore::Exists(ObjectProxyData::GetFilePath((*proxy)->ID()))) continue;
      props->Remove(**proxy);
      (*proxy)->Destroy();
    }
  }

  Ref<IStage> _stage;
};

TYPE(InvalidProxies, "Vantor.VIX.InvalidProxies") { type.Base<Component>(); }
