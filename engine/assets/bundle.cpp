/*
 * Keeps the bundles the game has opened in one owning list and loads assets out of them. A bundle
 * is known by its file and offset, so opening the same pair again finds the existing object.
 * Opening reads a container, then attaches it to a StoredBundle, which may be the very one the
 * catalogue holds. Loading goes by name to the matching StoredAsset entries and hands each to
 * Loader. Unloading takes the bundle out of the list, which destroys it, and can end its loaded
 * assets too.
 */
#include "assets/bundle.h"

#include <algorithm>

#include "assets/catalogue.h"
#include "assets/loader.h"
#include "loop/session.h"
#include "loop/tasks.h"
#include "object/log.h"

struct BundleList {
  static std::vector<std::unique_ptr<AssetBundle>>& All() {
    static std::vector<std::unique_ptr<AssetBundle>> all;
    return all;
  }

  static Ref<AssetBundle> Find(const std::string& file, uint64_t offset) {
    for (const auto& bundle : All())
      if (bundle->_file == file && bundle->_offset == offset) return bundle;
    return {};
  }

  static Ref<AssetBundle> Add(const std::string& file, uint64_t offset, std::shared_ptr<AssetContainer> container) {
    // OpenAsync looks at the list before its task is queued, so two calls for one file can both
    // open a container. The second to arrive here gets the first one's bundle, and its own
    // container is dropped.
    if (Ref<AssetBundle> known = Find(file, offset)) return known;  // opened meanwhile
    std::shared_ptr<StoredBundle> contents;
    // Sharing the catalogue's contents means that an asset has one StoredAsset, whether it is
    // reached through the catalogue or through this bundle.
    if (const Catalogue* catalogue = Catalogue::Get()) contents = catalogue->BundleLike(container->Index());
    if (!contents) contents = StoredBundle::Make(container->Index());
    contents->File = std::move(container);
    // Without a slash, rfind gives npos, and npos + 1 wraps to 0, so the whole of `file` is the
    // name. "a/voices.bundle" gives "voices.bundle". At another offset the file's name would be
    // that of the surrounding pack, so the index supplies it.
    const std::string name = offset == 0 ? file.substr(file.rfind('/') + 1) : contents->Index.Name;
    All().push_back(std::unique_ptr<AssetBundle>(new AssetBundle(name, std::move(contents))));
    All().back()->_file = file;
    All().back()->_offset = offset;
    return All().back();
  }
};

namespace {
const EnginePart s_bundlePart(
    PartOrder::OpenBundles, [] {}, [] { BundleList::All().clear(); });
}

AssetBundle::AssetBundle(std::string name, std::shared_ptr<StoredBundle> contents)
    : _name(std::move(name)), _contents(std::move(contents)) {}
AssetBundle::~AssetBundle() = default;

Ref<AssetBundle> AssetBundle::Open(const std::string& file, uint64_t offset) {
  if (Ref<AssetBundle> known = BundleList::Find(file, offset)) return known;
  try {
    return BundleList::Add(file, offset, AssetContainer::Open(file, offset));
  } catch (const Error& error) {
    Log::Error(error.what());
    return {};
  }
}

Request<Ref<AssetBundle>> AssetBundle::OpenAsync(const std::string& file, uint64_t offset) {
  const Promise<Ref<AssetBundle>> promise;
  const Request<Ref<AssetBundle>> request = promise.Get();
  if (const Ref<AssetBundle> known = BundleList::Find(file, offset)) {
    promise.Succeed(known);
    return request;
  }
  // The task only opens the container. The list is changed in the posted call, so the task itself
  // never touches it. Unlike Open, a failure reaches the caller through the request as well as the
  // log.
  detail::QueueTask([file, offset, promise] {
    try {
      auto container = AssetContainer::Open(file, offset);
      Post([file, offset, promise, container] { promise.Succeed(BundleList::Add(file, offset, container)); });
    } catch (const Error& error) {
      Log::Error(error.what());
      promise.Fail(std::current_exception());
    }
  });
  return request;
}

std::vector<Ref<AssetBundle>> AssetBundle::OpenBundles() {
  return {BundleList::All().begin(), BundleList::All().end()};
}

// A name that parses as a GUID is compared with identities only, otherwise with paths. Entries
// without a Type are left out, which lets the callers dereference Type unchecked.
std::vector<StoredAsset*> AssetBundle::Find(std::string_view name, bool withParts) const {
  const std::optional<Guid> id = Guid::Parse(name);
  std::vector<StoredAsset*> found;
  for (StoredAsset& asset : _contents->Assets) {
    if (!asset.Type) continue;
    // With parts, "Props/Mug#Handle" is cut to "Props/Mug" and so answers to "Mug". Without, it
    // stays whole and answers to "Mug#Handle", but not to "Handle", since '#' and not '/' stands
    // before that.
    const std::string_view path = asset.Packed->Path, whole = path.substr(0, withParts ? path.find('#') : path.npos);
    const bool isNamed = whole == name || (whole.ends_with(name) && whole[whole.size() - name.size() - 1] == '/');
    if (id ? asset.Packed->Identity.Id == *id : isNamed) found.push_back(&asset);
  }
  return found;
}

std::vector<Handle<Asset>> AssetBundle::LoadAllNow(std::string_view name, const WantedAsset& wanted) {
  std::vector<Handle<Asset>> loaded;
  for (StoredAsset* asset : Find(name, true)) {
    if (!wanted.Fits(*asset->Type)) continue;
    try {
      loaded.push_back(Loader::LoadNow(*asset));
    } catch (const std::exception& error) {
      Log::Error(_name + ": " + error.what());
    }
  }
  return loaded;
}

// An asset that fails to load is logged and the next match gets its turn, so the result is null
// only when none both fits and loads.
Handle<Asset> AssetBundle::LoadNow(std::string_view name, const WantedAsset& wanted) {
  for (StoredAsset* asset : Find(name, false)) {
    if (!wanted.Fits(*asset->Type)) continue;
    try {
      return Loader::LoadNow(*asset);
    } catch (const std::exception& error) {
      Log::Error(_name + ": " + error.what());
    }
  }
  return nullptr;
}

void AssetBundle::Unload(bool withObjects) {
  // This copy keeps the contents alive after the bundle is destroyed at the end of the block
  // below. From there on no member may be used, only locals and parameters.
  const std::shared_ptr<StoredBundle> contents = _contents;
  contents->File = nullptr;
  auto& all = BundleList::All();
  const auto place = std::find_if(all.begin(), all.end(), [this](auto& bundle) { return bundle.get() == this; });
  if (place != all.end()) {
    const std::unique_ptr<AssetBundle> self = std::move(*place);  // references to it read as empty from here on
    all.erase(place);
  }
  if (!withObjects) return;
  for (StoredAsset& asset : contents->Assets)
    if (const Handle<Asset> loaded = asset.Loaded) AssetLife::Unload(*loaded);
}

Request<> AssetBundle::UnloadAsync(bool withObjects) {
  // All the work is done inside the call, and the request returned has already succeeded. The
  // bundle may be gone after this line, so nothing below touches it.
  Unload(withObjects);
  const Promise<> promise;
  promise.Succeed();
  return promise.Get();
}
