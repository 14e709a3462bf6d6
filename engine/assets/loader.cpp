#include "assets/loader.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <set>

#include "assets/assets.h"
#include "assets/bundle_opening.h"
#include "assets/catalogue.h"
#include "assets/reading_queue.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/guard.h"

struct LoadOrder {
  struct Member {
    StoredAsset* Asset;
    std::shared_ptr<AssetReading> Reading;
  };
  using Group = std::vector<Member>;  // one asset, or several that hold each other

  StoredAsset* Wanted = nullptr;
  int Priority = 0, DueFrame = 0;
  Loader::Answer Answer;
  std::exception_ptr Error;

  std::vector<Group> Groups;        // not loaded when it began; what is held stands before its holders
  std::vector<Handle<Asset>> Kept;  // the others, until the wanted one holds them itself
  size_t NextGroup = 0;
  bool IsDone = false;

  void End() {
    IsDone = true;  // FinishSome takes it off the list
    Answer = nullptr;
    Groups.clear();
    Kept.clear();
  }

  // What others hold and nobody can read is missing there, and they stand without it: better a room without a mug than
  // none.
  void LeaveOut(const StoredAsset& held, const std::exception_ptr& error) {
    const std::string text = ErrorText(error);
    if (std::find(Told.begin(), Told.end(), text) != Told.end()) return;  // of its whole container
    Log::Error(Wanted->Packed->Path + " goes without " + held.Packed->Path + ": " + text);
    Told.push_back(text);
  }
  std::vector<std::string> Told;
};

namespace {
using Clock = std::chrono::steady_clock;
using Stage = AssetReading::Stage;

std::vector<std::shared_ptr<LoadOrder>> s_orders;  // by priority, then in the order they were made
uint64_t s_lastOrder = 0;
std::set<Guid> s_missing;  // told already: what many hold is missed once
constexpr BackgroundPriority UsualPriority = BackgroundPriority::Normal;
BackgroundPriority s_background = UsualPriority;
std::optional<LoadTiming> s_timing;

LoadTiming Timing() { return s_timing.value_or(LoadTiming{.Paced = !Session::IsStepped()}); }

StoredAsset* FindHeld(const AssetIdentity& identity, StoredBundle& home) {
  if (!home.IsListed)
    for (StoredAsset& asset : home.Assets)
      if (asset.Type && asset.Packed->Identity == identity) return &asset;
  const Catalogue* catalogue = Catalogue::Get();
  return catalogue ? catalogue->Find(identity) : nullptr;
}

// Groups of assets that hold each other, what is held first (Tarjan's algorithm).
class Planner {
 public:
  explicit Planner(LoadOrder& order) : _order(order) {}

  // The number of the earliest asset above it that it holds in turn; 0: none.
  int Visit(StoredAsset& asset) {
    if (const auto known = _marks.find(&asset); known != _marks.end()) return known->second;
    if (asset.Loaded) {
      _order.Kept.emplace_back(asset.Loaded);
      return _marks[&asset] = 0;
    }
    const int number = int(_marks.size()) + 1;
    int& earliest = _marks[&asset] = number;
    const size_t first = _open.size();
    _open.push_back({&asset, Read(asset)});
    for (const AssetIdentity& identity : asset.Packed->Held) {
      StoredAsset* held = FindHeld(identity, *asset.Home);
      if (!held) {
        if (s_missing.insert(identity.Id).second)
          Log::Error(asset.Packed->Path + " holds an asset that is not there: " + identity.Id.Digits());
        continue;
      }
      if (const int above = Visit(*held)) earliest = std::min(earliest, above);
    }
    if (earliest < number) return earliest;
    for (const LoadOrder::Member& member : _order.Groups.emplace_back(_open.rbegin(), _open.rend() - long(first)))
      _marks[member.Asset] = 0;
    _open.resize(first);
    return 0;
  }

 private:
  std::shared_ptr<AssetReading> Read(StoredAsset& asset) const {
    if (std::shared_ptr<AssetReading> begun = asset.Reading.lock()) {
      ReadingQueue::Hurry(*begun, _order.Priority);
      return begun;
    }
    auto reading =
        std::make_shared<AssetReading>(AssetReading{asset.Packed, &AssetFormat::Of(*asset.Type), _order.Priority});
    asset.Reading = reading;
    StoredBundle& home = *asset.Home;
    BundleOpening::Open(home, [&home, waiting = std::weak_ptr(reading)](std::exception_ptr error) {
      if (const std::shared_ptr<AssetReading> wanted = waiting.lock()) ReadingQueue::Add(wanted, home.File, error);
    });
    return reading;
  }

  LoadOrder& _order;
  std::map<StoredAsset*, int> _marks;  // what Visit answers
  LoadOrder::Group _open;
};

bool IsRead(const LoadOrder::Group& group) {
  return std::all_of(group.begin(), group.end(),
                     [](auto& member) { return ReadingQueue::StageOf(*member.Reading) == Stage::Done; });
}

IoError Unloaded(const StoredAsset& asset) { return IoError(asset.Packed->Path + " was unloaded while it was coming"); }

void Make(const LoadOrder::Member& member) {
  const PackedAsset& packed = *member.Asset->Packed;
  Handle<Asset> made(member.Asset->Type->Make<Asset>().release());
  made->SetName(packed.Path.substr(packed.Path.find_last_of("/#") + 1));
  AssetLife::SetId(*made, packed.Identity.Id);
  member.Asset->Loaded = made;
  member.Asset->Reading.reset();
  member.Reading->Made = std::move(made);
}

void Fill(const LoadOrder::Member& member) {
  HeldAssets held;
  for (const AssetIdentity& identity : member.Asset->Packed->Held) {
    const StoredAsset* found = FindHeld(identity, *member.Asset->Home);
    held.emplace_back(found ? found->Loaded : nullptr);
  }
  std::exchange(member.Reading->Fill, {})(*member.Asset->Loaded, held);
}

// A copy of the group: what its assets do when they are loaded may end the order.
void FillGroup(LoadOrder::Group group) {
  std::erase_if(group, [](auto& member) { return bool(member.Asset->Loaded); });  // by another order
  for (const auto& [asset, reading] : group) {
    if (reading->Error) std::rethrow_exception(reading->Error);
    if (!reading->Fill) throw Unloaded(*asset);
  }
  try {
    std::for_each(group.begin(), group.end(), &Make);
    std::for_each(group.begin(), group.end(), &Fill);
  } catch (...) {
    for (const auto& [asset, reading] : group) {
      asset->Loaded = nullptr;
      reading->Error = std::current_exception();
    }
    throw;
  }
  for (const LoadOrder::Member& member : group) AssetLife::Load(*member.Reading->Made);
}

void Report(LoadOrder& order) {
  const Handle<Asset> asset = order.Error ? nullptr : Handle<Asset>(order.Wanted->Loaded);
  if (!asset && !order.Error) order.Error = std::make_exception_ptr(Unloaded(*order.Wanted));
  const Loader::Answer answer = std::move(order.Answer);
  order.IsDone = true;
  if (answer) Guarded({}, [&] { answer(asset, order.Error); });
  order.End();
}

// One item of work; false if its data has not arrived yet.
bool Advance(LoadOrder& order) {
  if (!order.Error && order.NextGroup < order.Groups.size()) {
    if (!IsRead(order.Groups[order.NextGroup])) return false;
    const StoredAsset& first = *order.Groups[order.NextGroup].front().Asset;
    const bool isWanted = ++order.NextGroup == order.Groups.size();
    try {
      FillGroup(order.Groups[order.NextGroup - 1]);
    } catch (...) {
      if (isWanted) {
        order.Error = std::current_exception();
      } else {
        order.LeaveOut(first, std::current_exception());
      }
    }
  }
  if (!order.IsDone && (order.Error || order.NextGroup == order.Groups.size())) Report(order);
  return true;
}

bool IsUnopened(const LoadOrder& order) {
  for (const LoadOrder::Group& group : order.Groups)
    for (const LoadOrder::Member& member : group)
      if (ReadingQueue::StageOf(*member.Reading) == Stage::Unopened) return true;
  return false;
}

void Finish(LoadOrder& order) {
  if (!order.IsDone && IsUnopened(order))
    order.Error = std::make_exception_ptr(
        InvalidOperationError(order.Wanted->Packed->Path + ": its bundle cannot be opened inside a call"));
  while (!order.IsDone) {
    if (!order.Error && order.NextGroup < order.Groups.size())
      for (const LoadOrder::Member& member : order.Groups[order.NextGroup]) ReadingQueue::Finish(*member.Reading);
    Advance(order);
  }
}

std::chrono::milliseconds Budget() {
  switch (s_background) {
    case BackgroundPriority::Low: return std::chrono::milliseconds(2);
    case BackgroundPriority::BelowNormal: return std::chrono::milliseconds(4);
    case BackgroundPriority::Normal: return std::chrono::milliseconds(8);
    default: return std::chrono::milliseconds(16);
  }
}

// Step 2 of a frame, before its completions are told.
void FinishSome() {
  std::erase_if(s_orders, [](auto& order) { return order->IsDone; });
  if (s_orders.empty()) return;
  const LoadTiming timing = Timing();
  const auto end = Clock::now() + Budget();
  const auto orders = s_orders;  // what assets do when they are loaded may begin and cancel others
  for (const std::shared_ptr<LoadOrder>& order : orders) {
    if (order->DueFrame > Time::Frame()) continue;
    if (!timing.Paced || order->Priority == Loader::AtOnce) {
      if (!IsUnopened(*order)) Finish(*order);
      continue;
    }
    while (!order->IsDone && Advance(*order))
      if (Clock::now() >= end) return;
  }
}

int DueFrame(const LoadOrder& order, uint64_t number) {
  if (order.Priority == Loader::AtOnce) return Time::Frame() + 1;
  const LoadTiming timing = Timing();
  const int due = Time::Frame() + std::max(timing.Latency, 1);
  if (timing.Shuffle == 0) return due;
  uint64_t mixed = (number + timing.Shuffle) * 0x9E3779B97F4A7C15u;
  return due + int((mixed ^ mixed >> 29) * 0xBF58476D1CE4E5B9u >> 62);  // up to 3 frames later
}

std::shared_ptr<LoadOrder> Enter(std::shared_ptr<LoadOrder> order) {
  order->DueFrame = DueFrame(*order, ++s_lastOrder);
  auto place = s_orders.end();
  while (place != s_orders.begin() && (*std::prev(place))->Priority < order->Priority) --place;
  return *s_orders.insert(place, std::move(order));
}

struct LoaderEntry {};
const EngineEntry s_loaderEntry(typeid(Phases::Completions), EngineOrder::Arrivals, typeid(LoaderEntry), &FinishSome);
const EnginePart s_loaderPart(
    PartOrder::Loads, [] {},
    [] {
      for (const auto& order : std::exchange(s_orders, {})) Loader::Cancel(order);
      s_lastOrder = 0;
      s_missing.clear();
      s_timing.reset();
      s_background = UsualPriority;
    });
}  // namespace

namespace Loader {
std::weak_ptr<LoadOrder> Begin(StoredAsset& asset, int priority, Loader::Answer answer) {
  auto order = std::make_shared<LoadOrder>(LoadOrder{&asset, priority});
  order->Answer = std::move(answer);
  try {
    if (asset.Loaded) {
      order->Kept.emplace_back(asset.Loaded);
    } else {
      Planner(*order).Visit(asset);
    }
  } catch (...) {
    order->Error = std::current_exception();
  }
  return Enter(std::move(order));
}

std::weak_ptr<LoadOrder> BeginFailed(std::exception_ptr error, Loader::Answer answer) {
  auto order = std::make_shared<LoadOrder>();
  order->Error = std::move(error);
  order->Answer = std::move(answer);
  return Enter(std::move(order));
}

void Cancel(const std::weak_ptr<LoadOrder>& cancelled) {
  const std::shared_ptr<LoadOrder> order = cancelled.lock();
  if (order && !order->IsDone) order->End();
}

void FinishNow(const std::weak_ptr<LoadOrder>& finished) {
  if (const std::shared_ptr<LoadOrder> order = finished.lock()) Finish(*order);
}

Handle<Asset> LoadNow(StoredAsset& asset) {
  if (asset.Loaded) return asset.Loaded;
  LoadOrder order{&asset, AtOnce};
  Handle<Asset> loaded;
  order.Answer = [&](const Handle<Asset>& result, std::exception_ptr) { loaded = result; };
  Planner(order).Visit(asset);
  Finish(order);
  if (order.Error) std::rethrow_exception(order.Error);
  return loaded;
}

void SetBackgroundPriority(BackgroundPriority priority) { s_background = priority; }
bool IsBusy() {
  return std::any_of(s_orders.begin(), s_orders.end(), [](auto& order) { return !order->IsDone; });
}
void SetTiming(const LoadTiming& timing) { s_timing = timing; }
}  // namespace Loader
