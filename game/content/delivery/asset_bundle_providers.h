#pragma once
// How the catalogue's bundles are opened: out of a pack that a store delivers, or as a file. packing.json names one of
// these as a pack's "Provider"; without one the engine opens bundles by itself.
#include <memory>

#include "assets/provider.h"

class VantorAssetBundleResource;

class BundleProvider : public IAssetProvider {
 public:
  ~BundleProvider() override;
  void Provide(const ProvideRequest& request) override;
  void Release(const AssetLocation* location, Ref<Object> asset) override;

 protected:
  enum class Road { PackOrFile, File };
  BundleProvider(bool isAsync, Road road);

 private:
  const bool _isAsync;
  const Road _road;
  std::unique_ptr<VantorAssetBundleResource> _resource;
};

// In the background. A bundle that is asked for again while it is still being unloaded comes after that.
struct VantorAsyncAssetBundleProvider : BundleProvider {
  VantorAsyncAssetBundleProvider() : BundleProvider(true, Road::PackOrFile) {}
};

// Inside the call.
struct VantorSyncAssetBundleProvider : BundleProvider {
  VantorSyncAssetBundleProvider() : BundleProvider(false, Road::PackOrFile) {}
};

struct SyncBundleProvider : BundleProvider {
  SyncBundleProvider() : BundleProvider(false, Road::File) {}
};

// An asset out of the first bundle among those that its location depends on.
class SyncBundledAssetProvider : public IAssetProvider {
 public:
  void Provide(const ProvideRequest& request) override;
  void Release(const AssetLocation* location, Ref<Object> asset) override { _asset = nullptr; }

 private:
  Handle<Asset> _asset;
};
