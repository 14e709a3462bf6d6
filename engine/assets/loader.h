#pragma once
// How assets come into memory. Workers read, inflate and prepare; the main thread makes and fills them in step 2 of a
// frame: everything that one holds before itself, those that hold each other together.
#include <exception>
#include <functional>
#include <limits>
#include <memory>

#include "assets/asset.h"
#include "assets/stored_asset.h"

enum class BackgroundPriority;
struct LoadTiming;
struct LoadOrder;  // one asset with all that it holds

namespace Loader {
constexpr int AtOnce = std::numeric_limits<int>::max();  // a priority: neither latency nor shuffling delays it

// Exactly one answer comes, in step 2 of a later frame, unless it is cancelled before.
using Answer = std::function<void(const Handle<Asset>& asset, std::exception_ptr error)>;
std::weak_ptr<LoadOrder> Begin(StoredAsset& asset, int priority, Answer answer);
std::weak_ptr<LoadOrder> BeginFailed(std::exception_ptr error, Answer answer);  // to be told like all others
void Cancel(const std::weak_ptr<LoadOrder>& order);
void FinishNow(const std::weak_ptr<LoadOrder>& order);  // answers inside the call

Handle<Asset> LoadNow(StoredAsset& asset);  // throws what is wrong with it

bool IsBusy();  // somebody waits for an asset

void SetBackgroundPriority(BackgroundPriority priority);
void SetTiming(const LoadTiming& timing);
}  // namespace Loader
