#include "game/content/delivery/asset_delivery_service.h"

#include <algorithm>

#include "game/core/services/core_services.h"
#include "object/log.h"
#include "object/type.h"

TYPE(AssetDeliveryService, "Vantor.AssetDelivery.AssetDeliveryService") { type.Base<Component>(); }

namespace {
std::string NameOf(PackError error) { return std::string(Types::Of<PackError>().MemberName(int64_t(error))); }
}  // namespace

void AssetDeliveryService::OnWake() {
  _configuration = AssetDeliveryConfiguration::Load();
  CoreServices::Set<AssetDeliveryService>(this);
}

Routine AssetDeliveryService::DownloadAssetPacks() {
  co_await NextFrame();
  std::vector<std::string> packs = _configuration.GetPacksOfDeliveryMode(BundleMode::InstallTime);
  for (std::string& pack : _configuration.GetPacksOfDeliveryMode(BundleMode::FastFollow))
    packs.push_back(std::move(pack));
  for (std::string& pack : _configuration.GetPacksOfDeliveryMode(BundleMode::OnDemand))
    if (!Packs::Store().IsOnDevice(pack)) packs.push_back(std::move(pack));
  co_await DownloadRequiredPacks(std::move(packs));
}

Routine AssetDeliveryService::DownloadRequiredPacks(std::vector<std::string> packs) {
  Log::Message("Checking and Downloading Required AssetPacks.");
  for (const std::string& pack : packs) {
    Log::Message("Retrieving Pack - " + pack);
    const std::shared_ptr<PackRequest> request = Packs::Store().Retrieve(pack);
    while (!request->IsDone()) co_await NextFrame();
    if (request->Error() != PackError::None)
      Log::Error("Error Downloading Pack \"" + pack + "\".\nError: " + NameOf(request->Error()));
    Log::Message("Caching AssetPack location for " + pack);
    _assetLocations.emplace(pack, request);
  }
}

Ref<AssetBundle> AssetDeliveryService::GetAssetBundle(const std::string& pack, const std::string& bundle) {
  std::shared_ptr<PackRequest>& request = _assetLocations[pack];
  // One that came on demand in an earlier run was not asked for in this one.
  if (!request && Packs::Store().IsOnDevice(pack)) request = Packs::Store().Retrieve(pack);
  if (!request) {
    _assetLocations.erase(pack);
    Log::Error("Error Getting Asset Location for Pack: " + pack);
    return {};
  }
  const std::optional<FileRange> place = request->Locate(bundle);
  return place ? AssetBundle::Open(place->Path, place->Offset) : nullptr;
}

void AssetDeliveryService::GetAssetBundleAsync(std::string pack, std::string bundle, OnLoaded onLoaded) {
  StartRoutine(LoadBundle(std::move(pack), std::move(bundle), std::move(onLoaded)));
}

Routine AssetDeliveryService::LoadBundle(std::string pack, std::string bundle, OnLoaded onLoaded) {
  co_await NextFrame();
  const std::shared_ptr<PackRequest> request = Packs::Store().Retrieve(pack);
  while (!request->IsDone()) co_await NextFrame();
  if (request->Error() != PackError::None)
    Log::Error("Error Retrieving Pack \"" + pack + "\".\nError: " + NameOf(request->Error()));
  const Request<Ref<AssetBundle>> load = request->OpenBundle(bundle);
  const Ref<AssetBundle> opened = co_await load;
  onLoaded(opened);
}

bool AssetDeliveryService::IsAssetPack(const AssetDeliveryLocation& location) const {
  return _configuration.IsAddressedGroup(location.AddressedGroupName);
}

bool AssetDeliveryService::IsNamedAssetPack(std::string_view path) const {
  const std::string_view file = path.substr(path.find_last_of("/\\") + 1), name = file.substr(0, file.rfind('.'));
  return std::ranges::find(_configuration.AssetPacks, name, &AssetDeliveryConfiguration::AssetPack::Name) !=
         _configuration.AssetPacks.end();
}
