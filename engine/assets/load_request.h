#pragma once
// The typed side of a load; use Assets::Load or AssetRef.
#include <functional>
#include <string_view>

#include "assets/asset.h"
#include "assets/wanted_asset.h"
#include "loop/request.h"

namespace detail {
using LoadAnswer = std::function<void(const Handle<Asset>& asset, std::exception_ptr error)>;
struct PendingLoad {  // what release and wait mean to the request
  std::function<void()> Cancel, Finish;
};
PendingLoad BeginLoad(std::string_view key, const WantedAsset& wanted, int priority, LoadAnswer answer);

template <class T>
Request<Handle<T>> Load(std::string_view key, int priority) {
  if (key.empty()) return {};
  Promise<Handle<T>> promise;
  Request<Handle<T>> request = promise.Get();
  const PendingLoad pending = BeginLoad(key, WantedAsset::Of<T>(), priority, [promise](auto& asset, auto error) {
    error ? promise.Fail(error) : promise.Succeed(asset.template As<T>());
  });
  promise.WhenReleased(pending.Cancel);
  promise.WhenWaited(pending.Finish);
  return request;
}
}  // namespace detail
