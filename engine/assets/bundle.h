#pragma once
// AssetBundle: a container that the game opens by itself, for voices of one language or what came with a pack.
//
//   Ref<AssetBundle> voices = AssetBundle::Open(folder + "/voiceovers.en.bundle");
//   Handle<AudioClip> clip = voices->Load<AudioClip>("Hello");
//   voices->Unload(true);                                  // clip is empty now
//
// A bundle lives until it is unloaded; opening the same one again gives the same object.
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset.h"
#include "assets/wanted_asset.h"
#include "loop/request.h"

struct StoredAsset;
struct StoredBundle;

class AssetBundle : public Object {
 public:
  // From `offset` on, for bundles inside a pack. Empty if it cannot be read; the log says why.
  static Ref<AssetBundle> Open(const std::string& file, uint64_t offset = 0);
  static Request<Ref<AssetBundle>> OpenAsync(const std::string& file, uint64_t offset = 0);
  static std::vector<Ref<AssetBundle>> OpenBundles();  // in the order of opening

  const std::string& Name() const { return _name; }  // the file's, or as the pack has it

  // By path, by the last element of the path, or by GUID. Empty if there is none of that type.
  template <class T>
  Handle<T> Load(std::string_view name) {
    return LoadNow(name, WantedAsset::Of<T>()).template As<T>();
  }
  // With what lies inside the same file: "Mug" and "Mug#Handle".
  template <class T>
  std::vector<Handle<T>> LoadWithParts(std::string_view name) {
    std::vector<Handle<T>> found;
    for (const Handle<Asset>& asset : LoadAllNow(name, WantedAsset::Of<T>())) found.push_back(asset.template As<T>());
    return found;
  }

  // With its objects: all that was loaded from it reads as empty at once. The bundle itself is gone in either case.
  void Unload(bool withObjects);
  Request<> UnloadAsync(bool withObjects);

  ~AssetBundle() override;

 private:
  friend struct BundleList;
  AssetBundle(std::string name, std::shared_ptr<StoredBundle> contents);
  Handle<Asset> LoadNow(std::string_view name, const WantedAsset& wanted);
  std::vector<Handle<Asset>> LoadAllNow(std::string_view name, const WantedAsset& wanted);
  std::vector<StoredAsset*> Find(std::string_view name, bool withParts) const;

  std::string _name, _file;
  uint64_t _offset = 0;
  std::shared_ptr<StoredBundle> _contents;
};
