#pragma once
// InstanceCache: one copy of each asset, for whoever wants to change assets that others use too.
//
//   InstanceCache<Material> cache;
//   Handle<Material> own = cache.GetInstance(painted);       // the same one next time
//   renderer->SetMaterials({cache.GetAsset(own)});           // and back again
#include <unordered_map>
#include <vector>

#include "assets/asset.h"
#include "game/core/services/disposable.h"
#include "object/error.h"

template <class T>
class InstanceCache : public IDisposable {
 public:
  Handle<T> GetInstance(const Handle<T>& asset) {
    if (!asset) throw NullArgumentError("asset");
    Handle<T>& instance = _instancesByAsset[asset->InstanceId()];
    if (!instance) {
      instance = MakeCopy(*asset);
      _assetsByInstance[instance->InstanceId()] = asset;
    }
    return instance;
  }

  // Empty for what is no copy of this cache.
  Handle<T> GetAsset(const Handle<T>& instance) const {
    if (!instance) throw NullArgumentError("instance");
    const auto found = _assetsByInstance.find(instance->InstanceId());
    return found == _assetsByInstance.end() ? Handle<T>() : found->second;
  }

  std::vector<Handle<T>> Instances() const {
    std::vector<Handle<T>> all;
    for (const auto& [asset, instance] : _instancesByAsset) all.push_back(instance);
    return all;
  }

  // Lets go of all copies; one that is still shown somewhere lives as long as that. Once only.
  void Dispose() override {
    if (std::exchange(_isDisposed, true)) throw DisposedError("InstanceCache");
    _instancesByAsset.clear();
    _assetsByInstance.clear();
  }

 private:
  static Handle<T> MakeCopy(const T& asset) {
    if constexpr (requires { asset.Copy(); }) {
      return asset.Copy();
    } else {
      return CopyAsset(asset);
    }
  }

  std::unordered_map<int32_t, Handle<T>> _instancesByAsset, _assetsByInstance;
  bool _isDisposed = false;
};
