#include "assets/packs.h"

#include "data/files.h"
#include "loop/session.h"
#include "loop/tasks.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"

TYPE(PackError, "Vantor.Engine.PackError") {
  type.Member("None", PackError::None);
  type.Member("Unavailable", PackError::Unavailable);
  type.Member("NetworkError", PackError::NetworkError);
  type.Member("InsufficientStorage", PackError::InsufficientStorage);
  type.Member("Unknown", PackError::Unknown);
}

namespace {
std::string PackFile(std::string_view pack) { return std::string(pack) + ".pack"; }
std::string Shipped(std::string_view pack) { return Files::Path(Folder::Packaged) + "/packs/" + PackFile(pack); }
std::string OnDemand(std::string_view pack) {
  return Files::Path(Folder::Packaged) + "/packs/on_demand/" + PackFile(pack);
}
std::string Retrieved(std::string_view pack) { return Files::Path(Folder::Cache) + "/packs/" + PackFile(pack); }

// What an earlier version of the game retrieved does not count, and neither does a damaged file.
bool IsRetrieved(std::string_view pack) {
  if (!Files::Exists(Retrieved(pack))) return false;
  try {
    return AssetContainer::Open(Retrieved(pack))->Index().Stamp == AssetContainer::Open(OnDemand(pack))->Index().Stamp;
  } catch (const Error&) {
    return false;
  }
}

std::string FileOnDevice(std::string_view pack) {
  if (Files::Exists(Shipped(pack))) return Shipped(pack);
  return IsRetrieved(pack) ? Retrieved(pack) : std::string();
}

class FolderRetrieval : public PackRequest {
 public:
  FolderRetrieval(std::string_view pack, const FolderPackStore::Behaviour& behaviour)
      : _pack(pack), _error(behaviour.Error), _end(Time::RealTime() + double(behaviour.Delay)) {
    if (_error != PackError::None || !FileOnDevice(pack).empty()) return;
    if (!Files::Exists(OnDemand(pack))) {
      _error = PackError::Unavailable;
    } else {
      _copy = RunInBackground([from = OnDemand(pack), to = Retrieved(pack)] { Files::Copy(from, to); });
    }
  }

  bool IsDone() const override { return Time::RealTime() >= _end && _copy.IsDone(); }
  PackError Error() const override {
    if (!IsDone()) return PackError::None;
    return _copy.IsValid() && _copy.State() == RequestState::Failed ? PackError::InsufficientStorage : _error;
  }

  std::optional<FileRange> Locate(std::string_view file) const override {
    if (!IsDone() || Error() != PackError::None) return {};
    try {
      const auto pack = AssetContainer::Open(FileOnDevice(_pack));
      for (const PackedAsset& inner : pack->Index().Assets)
        if (inner.Path == file) return pack->Range(inner);
    } catch (const ::Error& error) {
      Log::Error("The pack " + _pack + " cannot be read: " + error.what());
    }
    return {};
  }

  Request<Ref<AssetBundle>> OpenBundle(std::string_view file) const override {
    if (const std::optional<FileRange> place = Locate(file)) return AssetBundle::OpenAsync(place->Path, place->Offset);
    const Promise<Ref<AssetBundle>> none;
    const auto request = none.Get();
    none.Fail(std::make_exception_ptr(FileNotFoundError("The pack " + _pack + " has no " + std::string(file))));
    return request;
  }

 private:
  std::string _pack;
  PackError _error;
  double _end;
  Request<> _copy;
};

std::unique_ptr<IPackStore> s_store;
const EnginePart s_packsPart(
    PartOrder::Packs, [] {}, [] { s_store.reset(); });
}  // namespace

bool FolderPackStore::IsOnDevice(std::string_view pack) { return !FileOnDevice(pack).empty(); }

std::shared_ptr<PackRequest> FolderPackStore::Retrieve(std::string_view pack) {
  const auto known = Behaviours.find(pack);
  return std::make_shared<FolderRetrieval>(pack, known == Behaviours.end() ? Behaviour() : known->second);
}

IPackStore& Packs::Store() {
  if (!s_store) s_store = std::make_unique<FolderPackStore>();
  return *s_store;
}

void Packs::SetStore(std::unique_ptr<IPackStore> store) { s_store = std::move(store); }
