#pragma once
// Providers: code of the game that opens bundles its own way. packing.json names one for a bundle by its type's full
// name; without one, bundles are files beside the game.
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "assets/bundle.h"

// Where something lies, as the catalogue has it. Bundles: InternalId is the path, with the pack before the file's name;
// PrimaryKey the file's name, "<group>_assets_all.bundle" or "<group>_scenes_all.bundle". Assets: InternalId is the
// path, PrimaryKey a key that loads and instantiates it; they depend on their bundle.
struct AssetLocation {
  std::string InternalId, PrimaryKey, Provider;
  std::vector<AssetLocation> Dependencies;
  std::string ToText() const { return InternalId; }
};

// What a provider of bundles answers with.
class BundleResource : public Object {
 public:
  virtual Ref<AssetBundle> GetAssetBundle() = 0;
};

// Copies are the same request. It is answered once, now or later.
class ProvideRequest {
 public:
  using Answer = std::function<void(Ref<Object> result, bool succeeded, std::exception_ptr error)>;
  ProvideRequest(AssetLocation location, const TypeInfo& type, std::vector<Ref<Object>> dependencies, Answer answer)
      : _shared(
            std::make_shared<Shared>(Shared{std::move(location), type, std::move(dependencies), std::move(answer)})) {}

  const AssetLocation& Location() const { return _shared->Location; }
  const TypeInfo& Type() const { return _shared->Type; }  // of the result
  const std::vector<Ref<Object>>& Dependencies() const { return _shared->Dependencies; }
  void Complete(Ref<Object> result, bool succeeded, std::exception_ptr error = {}) const {
    if (const Answer answer = std::exchange(_shared->Tell, {})) answer(result, succeeded, error);
  }

 private:
  struct Shared {
    AssetLocation Location;
    const TypeInfo& Type;
    std::vector<Ref<Object>> Dependencies;
    Answer Tell;
  };
  std::shared_ptr<Shared> _shared;
};

struct IAssetProvider {
  virtual ~IAssetProvider() = default;
  virtual void Provide(const ProvideRequest& request) = 0;
  // The last asset from there is gone. `result` is what was answered: empty if that failed.
  virtual void Release(const AssetLocation* location, Ref<Object> result) = 0;
};
