#include "game/content/delivery/asset_bundle_providers.h"

#include <map>

#include "game/content/delivery/asset_delivery_service.h"
#include "game/core/services/core_services.h"
#include "loop/session.h"
#include "object/log.h"
#include "object/type.h"

TYPE(VantorAsyncAssetBundleProvider, "Vantor.AssetDelivery.VantorAsyncAssetBundleProvider") {}
TYPE(VantorSyncAssetBundleProvider, "Vantor.AssetDelivery.VantorSyncAssetBundleProvider") {}
TYPE(SyncBundleProvider, "Vantor.Loading.SyncBundleProvider") {}
TYPE(SyncBundledAssetProvider, "Vantor.Loading.SyncBundledAssetProvider") {}

class VantorAssetBundleResource : public BundleResource {
 public:
  explicit VantorAssetBundleResource(ProvideRequest request) : _request(std::move(request)) {}

  Ref<AssetBundle> GetAssetBundle() override { return _assetBundle; }

  void LoadFile(bool isAsync) {
    const std::string& path = _request.Location().InternalId;
    if (!isAsync) return OnLoaded(AssetBundle::Open(path));
    _load = AssetBundle::OpenAsync(path);
    _load.Completed().Add(this, [this] { OnLoaded(_load.Result()); });
  }

  void Load(bool isAsync) {
    const AssetDeliveryLocation location(_request.Location().InternalId, _request.Location().PrimaryKey);
    const Ref<AssetDeliveryService> delivery = CoreServices::Get<AssetDeliveryService>();
    if (!delivery || !delivery->IsAssetPack(location)) return LoadFile(isAsync);
    const std::string &pack = location.AssetPackFolderName, &bundle = location.BundleLocationInAssetPack;
    if (!isAsync) return OnLoaded(delivery->GetAssetBundle(pack, bundle));
    delivery->GetAssetBundleAsync(pack, bundle, [self = Ref(this)](Ref<AssetBundle> loaded) {
      if (self) self->OnLoaded(loaded);
    });
  }

 private:
  void OnLoaded(Ref<AssetBundle> bundle) {
    _assetBundle = bundle;
    _request.Complete(this, bool(bundle));
  }

  ProvideRequest _request;
  Request<Ref<AssetBundle>> _load;
  Ref<AssetBundle> _assetBundle;
};

namespace {
std::map<std::string, Request<>> s_unloadingBundles;  // by internal id
const SessionReset s_assetBundleProvidersReset([] { s_unloadingBundles.clear(); });
}  // namespace

BundleProvider::BundleProvider(bool isAsync, Road road) : _isAsync(isAsync), _road(road) {}
BundleProvider::~BundleProvider() = default;

void BundleProvider::Provide(const ProvideRequest& request) {
  _resource = std::make_unique<VantorAssetBundleResource>(request);
  if (_road == Road::File) {
    _resource->LoadFile(_isAsync);
    if (!_resource->GetAssetBundle()) Log::Error("the bundle failed " + request.Location().InternalId);
    return;
  }
  std::erase_if(s_unloadingBundles, [](const auto& unloading) { return unloading.second.IsDone(); });
  const auto unloading = s_unloadingBundles.find(request.Location().InternalId);
  if (!_isAsync || unloading == s_unloadingBundles.end()) return _resource->Load(_isAsync);
  unloading->second.Completed().Add(_resource.get(), [resource = _resource.get()] { resource->Load(true); });
}

void BundleProvider::Release(const AssetLocation* location, Ref<Object> asset) {
  if (!location) throw NullArgumentError("location");
  if (!asset)
    return Log::Warning("Releasing null asset bundle from location " + location->ToText() +
                        ".  This is an indication that the bundle failed to load.");
  const Ref<VantorAssetBundleResource> resource = asset.As<VantorAssetBundleResource>();
  const Ref<AssetBundle> bundle = resource ? resource->GetAssetBundle() : nullptr;
  if (!bundle) return;
  if (_isAsync) {
    s_unloadingBundles[location->InternalId] = bundle->UnloadAsync(true);
  } else {
    bundle->Unload(true);
  }
}

void SyncBundledAssetProvider::Provide(const ProvideRequest& request) {
  Ref<BundleResource> resource;
  for (const Ref<Object>& dependency : request.Dependencies())
    if (!resource) resource = dependency.As<BundleResource>();
  const Ref<AssetBundle> bundle = resource ? resource->GetAssetBundle() : nullptr;
  const std::string name = request.Location().ToText();
  if (!bundle)
    return request.Complete(
        nullptr, false,
        std::make_exception_ptr(InvalidOperationError("Unable to load dependent bundle from location " + name)));
  for (const Handle<Asset>& asset : bundle->LoadWithParts<Asset>(name))
    if (!_asset && &Types::Of(*asset) == &request.Type()) _asset = asset;
  request.Complete(Ref<Object>(_asset.Get()), bool(_asset));
}
