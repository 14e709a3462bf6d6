#include "assets/template.h"
#include "game/content/delivery/asset_delivery_service.h"
#include "game/core/services/core_services.h"
#include "game/ui/flow/view.h"
#include "object/log.h"
#include "object/type.h"

enum class SampleViewBundleType { Capsule = 0, Cylinder = 1, Sphere = 2 };

TYPE(SampleViewBundleType, "Vantor.AssetDelivery.SampleViewBundleType") {
  type.Member("Capsule", SampleViewBundleType::Capsule);
  type.Member("Cylinder", SampleViewBundleType::Cylinder);
  type.Member("Sphere", SampleViewBundleType::Sphere);
}

// For trying packs by hand: each button brings a toy out of a pack of its own, and takes it away again.
class SampleView : public View {
  DESCRIBED;

 public:
  void ButtonFire(const std::string& kind);

 private:
  std::map<std::string, Ref<SceneObject>> _instances;  // by pack
};

TYPE(SampleView, "Vantor.AssetDelivery.SampleView") {
  type.Base<View>();
  type.Method("ButtonFire", &SampleView::ButtonFire);
}

void SampleView::ButtonFire(const std::string& kind) {
  if (!Types::Of<SampleViewBundleType>().FindMember(kind)) return Log::Message("Can't parse button " + kind);
  std::string group = kind;
  group[0] = char(std::tolower(group[0]));
  const std::string pack = group + "_bundle";
  if (const Ref<SceneObject> instance = std::exchange(_instances[pack], nullptr)) return DestroyLater(instance);

  Log::Message("Loading Bundle " + pack + " | " + kind);
  const Ref<AssetDeliveryService> delivery = CoreServices::Get<AssetDeliveryService>();
  if (!delivery) return Log::Error("There is no asset delivery");
  const auto show = [self = Ref(this), pack, kind](Ref<AssetBundle> bundle) {
    if (!self || !bundle) return;
    if (const Handle<Template> toy = bundle->Load<Template>(kind)) self->_instances[pack] = Copy(toy->Root());
    bundle->Unload(false);
    Log::Message("Load Bundle Complete");
  };
  delivery->GetAssetBundleAsync(pack, group + "_assets_all.bundle", show);
}
