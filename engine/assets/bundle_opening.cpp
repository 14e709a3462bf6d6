/*
 * Gets the file of a listed bundle opened, from the packaged folder, from a pack or through a
 * provider. Open settles the first two at once, while a provider is asked once and every caller
 * that comes before its answer waits in the same Provided entry. The provider has done its work
 * when some AssetBundle was opened with these contents, which sets the bundle's File. An entry
 * stays in s_provided until it is answered and none of its assets is in use; then the file is
 * closed and the provider is told to release its result.
 */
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

  // Remembers where the last search ended, so that a bundle in use mostly costs one check. If only
  // asset 2 of 3 is loaded, the first call searches up to 2 and later calls look at 2 alone. With
  // none in use LastUsed becomes the size, and the next call searches again.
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
    // An unanswered entry stays even with no asset in use, because callers are still waiting in
    // it. A failed one goes here too, which lets the next Open ask the provider afresh.
    if (!s_provided[i]->IsAnswered || s_provided[i]->IsUsed()) {
      ++i;
      continue;
    }
    // The entry leaves the list before the provider is called, so the call does not depend on the
    // list staying as it is. The index stays put, as erasing moves the next entry into its place.
    const std::unique_ptr<Provided> unused = std::move(s_provided[i]);
    s_provided.erase(s_provided.begin() + long(i));
    // With File empty, a later Open turns to the provider again instead of answering at once.
    unused->Bundle->File = nullptr;
    const AssetLocation location = BundleOpening::LocationOf(*unused->Bundle);
    Guarded({}, [&] { unused->Provider->Release(&location, unused->Result); });
  }
}

struct ReleaseEntry {};
const EngineEntry s_bundleOpeningEntry(typeid(Phases::Destruction), EngineOrder::ReleaseBundles, typeid(ReleaseEntry),
                                       &ReleaseUnused);
const EnginePart s_bundleOpeningPart(
    PartOrder::ProvidedBundles, [] {}, [] { s_provided.clear(); });

Provided* FindProvided(const StoredBundle& bundle) {
  for (const auto& known : s_provided)
    if (known->Bundle == &bundle) return known.get();
  return nullptr;
}

std::exception_ptr NotProvided(const StoredBundle& bundle) {
  return std::make_exception_ptr(IoError(bundle.Index.Name + " was not provided"));
}

void OnProvided(StoredBundle& bundle, Ref<Object> result, bool succeeded, std::exception_ptr error) {
  Provided* provided = FindProvided(bundle);
  // Only the first answer counts. A provider that completes its request and then throws gets here
  // twice, and the second time is ignored.
  if (!provided || provided->IsAnswered) return;
  provided->IsAnswered = true;
  provided->Result = result;
  const Ref<BundleResource> resource = result.As<BundleResource>();
  // Opening a bundle with these contents has set the file.
  if (succeeded && resource && resource->GetAssetBundle() && bundle.File) {
    error = nullptr;
  } else if (!error) {
    error = NotProvided(bundle);
  }
  for (const Answer& waiting : std::exchange(provided->Waiting, {})) waiting(error);
}

void Provide(StoredBundle& bundle, Answer answer) {
  if (Provided* known = FindProvided(bundle))  // answered: it failed, and is asked again once that has been released
    return known->IsAnswered ? answer(NotProvided(bundle)) : known->Waiting.push_back(std::move(answer));
  const TypeInfo* type = Types::Find(bundle.Provider);
  if (!type) throw TypeLoadError("There is no provider " + bundle.Provider);
  // Each entry has its own allocation, so `begun` stays valid if the vector grows while the
  // provider runs.
  Provided& begun = *s_provided.emplace_back(new Provided{&bundle, type->Make<IAssetProvider>()});
  // The answer has to be waiting before the provider is called, since the provider may complete
  // the request inside that call.
  begun.Waiting.push_back(std::move(answer));
  const ProvideRequest request(BundleOpening::LocationOf(bundle), Types::Of(typeid(BundleResource)), {},
                               std::bind_front(&OnProvided, std::ref(bundle)));
  try {
    begun.Provider->Provide(request);
  } catch (...) {
    request.Complete(nullptr, false, std::current_exception());
  }
}

// Without a pack the bundle is a file of its own; within one, the pack tells the path and the
// offset. Throws if the pack does not have it, which Open turns into an answer.
FileRange PlaceOf(const StoredBundle& bundle) {
  if (bundle.Pack.empty()) return {BundleOpening::LocationOf(bundle).InternalId};
  if (auto place = Packs::Store().Retrieve(bundle.Pack)->Locate(bundle.Index.Name)) return *place;
  throw FileNotFoundError("The pack " + bundle.Pack + " with " + bundle.Index.Name + " is not on the device");
}

void OpenFile(StoredBundle& bundle) {
  const FileRange place = PlaceOf(bundle);
  bundle.File = AssetContainer::Open(place.Path, place.Offset, bundle.Index);
}
}  // namespace

AssetLocation BundleOpening::LocationOf(const StoredBundle& bundle) {
  // A bundle "props" lies at "/props" below the packaged folder, and with the pack "winter" at
  // "/packs/winter/props".
  const std::string folder =
      Files::Path(Folder::Packaged) + (bundle.Pack.empty() ? "/" : "/packs/" + bundle.Pack + "/");
  return {.InternalId = folder + bundle.Index.Name, .PrimaryKey = bundle.Index.Name, .Provider = bundle.Provider};
}

void BundleOpening::Open(StoredBundle& bundle, Answer answer) {
  if (bundle.File) return answer(nullptr);
  std::exception_ptr error;
  try {
    // Passes a copy of the answer, so that it is still here to be called if Provide throws, as for
    // an unknown provider.
    if (!bundle.Provider.empty()) return Provide(bundle, answer);
    OpenFile(bundle);
  } catch (...) {
    error = std::current_exception();
  }
  answer(error);
}
