#include "assets/loader.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>

#include "assets/asset_format.h"
#include "assets/assets.h"
#include "assets/bundle_opening.h"
#include "assets/catalogue.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/tasks.h"
#include "loop/time.h"
#include "object/guard.h"

// The part of one asset's loading that workers do.
struct AssetReading {
  enum Stage { Unopened, Waiting, Running, Done };  // Unopened: a provider has yet to open its bundle
  const PackedAsset* Packed;
  const AssetFormat::Read* Read;
  std::shared_ptr<AssetContainer> File = nullptr;
  int Priority = 0;
  Stage Stage = Unopened;  // guarded by the queue
  FillAsset Fill;
  std::exception_ptr Error;
  Handle<Asset> Made;  // for all who wait for it

  void Run() {
    try {
      PackedData data{Packed->Path, Packed->IsRaw ? Bytes() : File->Read(*Packed), File->Range(*Packed)};
      Fill = (*Read)(data);
    } catch (...) {
      Error = std::current_exception();
    }
  }
};

struct LoadOrder {
  StoredAsset* Wanted = nullptr;
  int Priority = 0, DueFrame = 0;
  uint64_t Number = 0;
  Loader::Answer Answer;
  std::exception_ptr Error;

  std::vector<std::vector<StoredAsset*>> Groups;        // what is held stands before its holders
  std::vector<std::shared_ptr<AssetReading>> Readings;  // of those that were not loaded when it began
  std::vector<Handle<Asset>> Kept;                      // the others, until the wanted one holds them itself
  size_t NextGroup = 0;
  bool IsDone = false;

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

// Readings wait here, the most urgent first. Each gets a task of the worker pool, which takes the best one there is.
class ReadingQueue {
 public:
  void Add(const std::shared_ptr<AssetReading>& reading, std::shared_ptr<AssetContainer> file,
           std::exception_ptr error) {
    reading->File = std::move(file);
    reading->Error = error;
    {
      std::lock_guard lock(_lock);
      reading->Stage = error ? AssetReading::Done : AssetReading::Waiting;
      if (!error) _waiting.push_back(reading);
    }
    if (!error) detail::QueueTask([this] { RunOne(); });
  }

  enum AssetReading::Stage StageOf(const AssetReading& reading) {
    std::lock_guard lock(_lock);
    return reading.Stage;
  }

  // Does it here unless a worker has begun.
  void Finish(const std::shared_ptr<AssetReading>& reading) {
    std::unique_lock lock(_lock);
    if (reading->Stage == AssetReading::Waiting) {
      std::erase(_waiting, reading);
      Run(*reading, lock);
    }
    _done.wait(lock, [&] { return reading->Stage == AssetReading::Done; });
  }

 private:
  void RunOne() {
    std::unique_lock lock(_lock);
    std::shared_ptr<AssetReading> best;
    for (size_t i = 0; i < _waiting.size();) {
      if (_waiting[i].use_count() == 1) {  // nobody waits for it any more
        _waiting.erase(_waiting.begin() + long(i));
        continue;
      }
      if (!best || _waiting[i]->Priority > best->Priority) best = _waiting[i];
      ++i;
    }
    if (!best) return;
    std::erase(_waiting, best);
    Run(*best, lock);
    best.reset();  // before the lock goes: once it is filled, only the main thread may let go of it
  }

  void Run(AssetReading& reading, std::unique_lock<std::mutex>& lock) {
    reading.Stage = AssetReading::Running;
    lock.unlock();
    reading.Run();
    lock.lock();
    reading.Stage = AssetReading::Done;
    _done.notify_all();
  }

  std::mutex _lock;
  std::condition_variable _done;
  std::vector<std::shared_ptr<AssetReading>> _waiting;
};

ReadingQueue& Readings() {
  static ReadingQueue queue;
  return queue;
}

std::vector<std::shared_ptr<LoadOrder>> s_orders;  // by priority, then in the order they were made
uint64_t s_lastNumber = 0;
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

  int Visit(StoredAsset& asset) {
    if (const auto known = _marks.find(&asset); known != _marks.end())
      return known->second.IsOpen ? known->second.Low : 0;
    const int number = int(_marks.size()) + 1;
    _marks[&asset] = {number, true};
    _open.push_back(&asset);
    if (asset.Loaded) {
      _order.Kept.emplace_back(asset.Loaded);
    } else {
      Read(asset);
      for (const AssetIdentity& identity : asset.Packed->Held) {
        StoredAsset* held = FindHeld(identity, *asset.Home);
        if (!held) {
          Log::Error(asset.Packed->Path + " holds an asset that is not there: " + identity.Id.Digits());
          continue;
        }
        if (const int low = Visit(*held)) _marks[&asset].Low = std::min(_marks[&asset].Low, low);
      }
    }
    const int low = _marks[&asset].Low;
    if (low < number) return low;
    std::vector<StoredAsset*>& group = _order.Groups.emplace_back();
    while (group.empty() || group.back() != &asset) {
      group.push_back(_open.back());
      _marks[_open.back()].IsOpen = false;
      _open.pop_back();
    }
    return 0;
  }

 private:
  struct Mark {
    int Low;
    bool IsOpen;
  };

  void Read(StoredAsset& asset) {
    std::shared_ptr<AssetReading> reading = asset.Reading.lock();
    if (!reading) {
      StoredBundle& home = *asset.Home;
      reading = std::make_shared<AssetReading>(AssetReading{asset.Packed, &AssetFormat::Of(*asset.Type)});
      reading->Priority = _order.Priority;
      asset.Reading = reading;
      BundleOpening::Open(home, [&home, waiting = std::weak_ptr(reading)](std::exception_ptr error) {
        if (const std::shared_ptr<AssetReading> begun = waiting.lock()) Readings().Add(begun, home.File, error);
      });
    }
    _order.Readings.push_back(std::move(reading));
  }

  LoadOrder& _order;
  std::map<StoredAsset*, Mark> _marks;
  std::vector<StoredAsset*> _open;
};

bool IsRead(const std::vector<StoredAsset*>& group) {
  return std::all_of(group.begin(), group.end(), [](StoredAsset* asset) {
    const std::shared_ptr<AssetReading> reading = asset->Reading.lock();
    return asset->Loaded || !reading || Readings().StageOf(*reading) == AssetReading::Done;
  });
}

void FillGroup(const std::vector<StoredAsset*>& group) {
  std::vector<std::pair<StoredAsset*, std::shared_ptr<AssetReading>>> fresh;
  for (StoredAsset* asset : group) {
    if (asset->Loaded) continue;
    std::shared_ptr<AssetReading> reading = asset->Reading.lock();
    if (reading->Error) std::rethrow_exception(reading->Error);
    fresh.emplace_back(asset, std::move(reading));
  }
  try {
    for (auto& [asset, reading] : fresh) {
      Handle<Asset> made(asset->Type->Make<Asset>().release());
      const std::string& path = asset->Packed->Path;
      made->SetName(path.substr(path.find_last_of("/#") + 1));
      AssetLife::SetId(*made, asset->Packed->Identity.Id);
      asset->Loaded = made;
      reading->Made = std::move(made);
    }
    for (auto& [asset, reading] : fresh) {
      HeldAssets held;
      for (const AssetIdentity& identity : asset->Packed->Held) {
        const StoredAsset* found = FindHeld(identity, *asset->Home);
        held.emplace_back(found ? found->Loaded : nullptr);
      }
      reading->Fill(*asset->Loaded, held);
    }
  } catch (...) {
    for (auto& [asset, reading] : fresh) asset->Loaded = nullptr;
    throw;
  }
  for (auto& [asset, reading] : fresh) AssetLife::Load(*asset->Loaded);
}

void Answer(LoadOrder& order) {
  order.IsDone = true;  // FinishSome takes it off the list
  const Handle<Asset> asset = order.Error ? nullptr : Handle<Asset>(order.Wanted->Loaded);
  if (const Loader::Answer answer = std::move(order.Answer)) answer(asset, order.Error);
  order.Kept.clear();
  order.Readings.clear();
}

// One item of work; false if its data has not arrived yet.
bool Advance(LoadOrder& order) {
  if (!order.Error && order.NextGroup < order.Groups.size()) {
    const std::vector<StoredAsset*>& group = order.Groups[order.NextGroup];
    if (!IsRead(group)) return false;
    try {
      FillGroup(group);
    } catch (...) {
      const bool isWanted = std::find(group.begin(), group.end(), order.Wanted) != group.end();
      if (isWanted) {
        order.Error = std::current_exception();
      } else {
        order.LeaveOut(*group.front(), std::current_exception());
      }
    }
    ++order.NextGroup;
  }
  if (order.Error || order.NextGroup == order.Groups.size()) Answer(order);
  return true;
}

bool IsUnopened(const LoadOrder& order) {
  return std::any_of(order.Readings.begin(), order.Readings.end(),
                     [](auto& reading) { return Readings().StageOf(*reading) == AssetReading::Unopened; });
}

void Finish(LoadOrder& order) {
  if (!order.IsDone && IsUnopened(order))
    order.Error = std::make_exception_ptr(
        InvalidOperationError(order.Wanted->Packed->Path + ": its bundle cannot be opened inside a call"));
  while (!order.IsDone) {
    if (order.NextGroup < order.Groups.size())
      for (StoredAsset* asset : order.Groups[order.NextGroup])
        if (const std::shared_ptr<AssetReading> reading = asset->Reading.lock(); reading && !asset->Loaded)
          Readings().Finish(reading);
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
    if (!timing.Paced) {
      if (!IsUnopened(*order)) Finish(*order);
      continue;
    }
    while (!order->IsDone && Advance(*order))
      if (Clock::now() >= end) return;
  }
}

int DueFrame(uint64_t number) {
  const LoadTiming timing = Timing();
  const int due = Time::Frame() + std::max(timing.Latency, 1);
  if (timing.Shuffle == 0) return due;
  uint64_t mixed = (number + timing.Shuffle) * 0x9E3779B97F4A7C15u;
  return due + int((mixed ^ mixed >> 29) * 0xBF58476D1CE4E5B9u >> 62);  // up to 3 frames later
}

std::shared_ptr<LoadOrder> Enter(std::shared_ptr<LoadOrder> order) {
  order->Number = ++s_lastNumber;
  order->DueFrame = DueFrame(order->Number);
  auto place = s_orders.end();
  while (place != s_orders.begin() && (*std::prev(place))->Priority < order->Priority) --place;
  return *s_orders.insert(place, std::move(order));
}

struct LoaderEntry {};
const EngineEntry s_entry(typeid(Phases::Completions), 50, typeid(LoaderEntry), &FinishSome);
const EnginePart s_part(
    150, [] {},
    [] {
      for (const auto& order : std::exchange(s_orders, {})) Loader::Cancel(order);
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
  if (!order || order->IsDone) return;
  order->IsDone = true;
  order->Answer = nullptr;
  order->Kept.clear();
  order->Readings.clear();
}

void FinishNow(const std::weak_ptr<LoadOrder>& finished) {
  if (const std::shared_ptr<LoadOrder> order = finished.lock()) Finish(*order);
}

Handle<Asset> LoadNow(StoredAsset& asset) {
  if (asset.Loaded) return asset.Loaded;
  LoadOrder order{&asset, std::numeric_limits<int>::max()};
  Handle<Asset> loaded;
  order.Answer = [&](const Handle<Asset>& result, std::exception_ptr) { loaded = result; };
  Planner(order).Visit(asset);
  Finish(order);
  if (order.Error) std::rethrow_exception(order.Error);
  return loaded;
}

void SetBackgroundPriority(BackgroundPriority priority) { s_background = priority; }
void SetTiming(const LoadTiming& timing) { s_timing = timing; }
}  // namespace Loader
