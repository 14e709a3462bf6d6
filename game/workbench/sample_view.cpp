#include "assets/assets.h"
#include "assets/template.h"
#include "game/content/delivery/asset_delivery_service.h"
#include "game/content/loading/cancelable_handle.h"
#include "game/content/loading/sync_asset_loader.h"
#include "game/core/services/core_services.h"
#include "game/core/values/letter_case.h"
#include "game/ui/flow/view.h"
#include "object/log.h"
#include "object/type.h"

enum class SampleViewBundleType { Capsule = 0, Cylinder = 1, Sphere = 2 };

TYPE(SampleViewBundleType, "Vantor.AssetDelivery.SampleViewBundleType") {
  type.Member("Capsule", SampleViewBundleType::Capsule);
  type.Member("Cylinder", SampleViewBundleType::Cylinder);
  type.Member("Sphere", SampleViewBundleType::Sphere);
}

// For trying packs by hand. Each button of the first row brings a toy out of a pack of its own, and takes it away
// again; those in front have other ways to come by one.
class SampleView : public View {
  DESCRIBED;

 public:
  void ButtonFire(const std::string& kind);
  void TakeOut();  // of a bundle, inside the call
  void LoadOrCallOff();
  void CopyReady();  // what an AssetPreloader has loaded, within this frame

 private:
  static Ref<AssetDeliveryService> Delivery();

  std::map<std::string, Ref<SceneObject>> _instances;  // by pack
  std::unique_ptr<CancelableAsyncOperationHandle<Ref<SceneObject>>> _load;
  Ref<SceneObject> _takenOut, _bundleMat, _keyMat, _readyMat;
};

TYPE(SampleView, "Vantor.AssetDelivery.SampleView") {
  type.Base<View>();
  type.Field("BundleMat", &SampleView::_bundleMat);
  type.Field("KeyMat", &SampleView::_keyMat);
  type.Field("ReadyMat", &SampleView::_readyMat);
  type.Method("ButtonFire", &SampleView::ButtonFire);
  type.Method("TakeOut", &SampleView::TakeOut);
  type.Method("LoadOrCallOff", &SampleView::LoadOrCallOff);
  type.Method("CopyReady", &SampleView::CopyReady);
}

namespace {
constexpr const char *SphereKey = "AssetPacks/sphere/Sphere", *CapsuleKey = "AssetPacks/capsule/Capsule";

void PlaceOnMat(const Ref<SceneObject>& toy) {
  if (toy) toy->SetLocalPosition({0, 0.01f, 0});
}
}  // namespace

Ref<AssetDeliveryService> SampleView::Delivery() {
  const Ref<AssetDeliveryService> delivery = CoreServices::Get<AssetDeliveryService>();
  if (!delivery) Log::Error("There is no asset delivery");
  return delivery;
}

void SampleView::ButtonFire(const std::string& kind) {
  if (!Types::Of<SampleViewBundleType>().FindMember(kind)) return Log::Message("Can't parse button " + kind);
  const std::string group = ToLowerInvariant(kind), pack = group + "_bundle";
  if (const Ref<SceneObject> instance = std::exchange(_instances[pack], nullptr)) return DestroyLater(instance);

  Log::Message("Loading Bundle " + pack + " | " + kind);
  const Ref<AssetDeliveryService> delivery = Delivery();
  if (!delivery) return;
  if (!delivery->IsNamedAssetPack(pack)) return Log::Error("There is no pack " + pack);
  const auto show = [self = Ref(this), pack, kind](Ref<AssetBundle> bundle) {
    if (!self || !bundle) return;
    if (const Handle<Template> toy = bundle->Load<Template>(kind)) self->_instances[pack] = Copy(toy->Root());
    bundle->Unload(false);
    Log::Message("Load Bundle Complete");
  };
  delivery->GetAssetBundleAsync(pack, group + "_assets_all.bundle", show);
}

void SampleView::TakeOut() {
  if (_takenOut) return DestroyLater(std::exchange(_takenOut, nullptr));
  const Ref<AssetDeliveryService> delivery = Delivery();
  const Ref<AssetBundle> bundle =
      delivery ? delivery->GetAssetBundle("cylinder_bundle", "cylinder_assets_all.bundle") : nullptr;
  if (!bundle) return;
  if (const Handle<Template> toy = bundle->Load<Template>("Cylinder"))
    _takenOut = Copy(toy->Root(), {.Parent = _bundleMat});
  bundle->Unload(false);
  PlaceOnMat(_takenOut);
}

void SampleView::LoadOrCallOff() {
  if (const auto load = std::exchange(_load, nullptr)) return load->Cancel(true);
  _load = std::make_unique<CancelableAsyncOperationHandle<Ref<SceneObject>>>(
      Assets::Instantiate(SphereKey, {.Parent = _keyMat}));
  _load->Completed.Add(this, [](const Request<Ref<SceneObject>>& load) { PlaceOnMat(load.Result()); });
}

void SampleView::CopyReady() {
  if (_readyMat->Find("Capsule")) return SyncAssetLoader::Release(CapsuleKey);
  PlaceOnMat(SyncAssetLoader::Instantiate(CapsuleKey, _readyMat));
}
