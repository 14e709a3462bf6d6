#include "assets/bundle_opening.h"

#include <algorithm>

#include "assets/packs.h"
#include "data/files.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/guard.h"
#include "object/type_info.h"

namespace {
using Answer = std::function<void(std::exception_ptr error)>;

struct Provided {
  StoredBundle* Bundle;
  std::unique_ptr<IAssetProvider> Provider;
  Ref<Object> Result;
  bool IsAnswered = false;
  std::vector<Answer> Waiting;
  size_t LastUsed = 0;  // an asset that was in use when last looked at

  bool IsUsed() {
    const std::deque<StoredAsset>& assets = Bundle->Assets;
    const auto isUsed = [](const StoredAsset& asset) { return asset.Loaded || !asset.Reading.expired(); };
    if (LastUsed < assets.size() && isUsed(assets[LastUsed])) return true;
    LastUsed = size_t(std::find_if(assets.begin(), assets.end(), isUsed) - assets.begin());
    return LastUsed < assets.size();
  }
};
std::vector<std::unique_ptr<Provided>> s_provided;

// Providers hear when the last asset of their bundle is gone.
void ReleaseUnused() {
  for (size_t i = 0; i < s_provided.size();) {
    if (!s_provided[i]->IsAnswered || s_provided[i]->IsUsed()) {
      ++i;
      continue;
    }
    const std::unique_ptr<Provided> unused = std::move(s_provided[i]);
    s_provided.erase(s_provided.begin() + long(i));
    unused->Bundle->File = nullptr;
    const AssetLocation location = BundleOpening::LocationOf(*unused->Bundle);
    Guarded({}, [&] { unused->Provider->Release(&location, unused->Result); });
  }
}

struct ReleaseEntry {};
const EngineEntry s_entry(typeid(Phases::Destruction), EngineOrder::FreeAssets + 50, typeid(ReleaseEntry),
                          &ReleaseUnused);
const EnginePart s_part(
    145, [] {}, [] { s_provided.clear(); });

void Provide(StoredBundle& bundle, Answer answer) {
  for (const auto& known : s_provided)
    if (known->Bundle == &bundle) return known->Waiting.push_back(std::move(answer));
  const TypeInfo* type = Types::Find(bundle.Provider);
  if (!type) throw TypeLoadError("There is no provider " + bundle.Provider);
  Provided& begun = *s_provided.emplace_back(std::make_unique<Provided>());
  begun.Bundle = &bundle;
  begun.Provider = type->Make<IAssetProvider>();
  begun.Waiting.push_back(std::move(answer));
  const auto answered = [&bundle](Ref<Object> result, bool succeeded, std::exception_ptr error) {
    const auto known = std::find_if(s_provided.begin(), s_provided.end(),
                                    [&](auto& one) { return one->Bundle == &bundle && !one->IsAnswered; });
    if (known == s_provided.end()) return;
    Provided& provided = **known;
    provided.IsAnswered = true;
    provided.Result = result;
    const Ref<BundleResource> resource = result.As<BundleResource>();
    const Ref<AssetBundle> opened = succeeded && resource ? resource->GetAssetBundle() : nullptr;
    if (!opened || !bundle.File)  // opening the bundle with these contents has set it
      if (!error) error = std::make_exception_ptr(IoError(bundle.Index.Name + " was not provided"));
    if (opened && bundle.File) error = nullptr;
    for (const Answer& waiting : std::exchange(provided.Waiting, {})) waiting(error);
  };
  begun.Provider->Provide(
      ProvideRequest(BundleOpening::LocationOf(bundle), Types::Of(typeid(BundleResource)), {}, answered));
}

void OpenFile(StoredBundle& bundle) {
  if (bundle.Pack.empty()) {
    bundle.File = AssetContainer::Open(BundleOpening::LocationOf(bundle).InternalId);
    return;
  }
  const std::optional<FileRange> place = Packs::Store().Retrieve(bundle.Pack)->Locate(bundle.Index.Name);
  if (!place)
    throw FileNotFoundError("The pack " + bundle.Pack + " with " + bundle.Index.Name + " is not on the device");
  bundle.File = AssetContainer::Open(place->Path, place->Offset);
}
}  // namespace

AssetLocation BundleOpening::LocationOf(const StoredBundle& bundle) {
  const std::string folder =
      Files::Path(Folder::Packaged) + (bundle.Pack.empty() ? "/" : "/packs/" + bundle.Pack + "/");
  return {.InternalId = folder + bundle.Index.Name, .PrimaryKey = bundle.Index.Name, .Provider = bundle.Provider};
}

void BundleOpening::Open(StoredBundle& bundle, Answer answer) {
  if (bundle.File) return answer(nullptr);
  std::exception_ptr error;
  try {
    if (!bundle.Provider.empty()) return Provide(bundle, answer);
    OpenFile(bundle);
  } catch (...) {
    error = std::current_exception();
  }
  answer(error);
}
