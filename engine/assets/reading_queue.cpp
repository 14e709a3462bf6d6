#include "assets/reading_queue.h"

#include <condition_variable>
#include <map>
#include <mutex>

#include "loop/tasks.h"

namespace {
using Stage = AssetReading::Stage;
using Place = std::pair<int64_t, uint64_t>;

std::mutex s_lock;
std::condition_variable s_done;
std::map<Place, std::weak_ptr<AssetReading>> s_waiting;
uint64_t s_lastNumber = 0;

Place PlaceOf(const AssetReading& reading) { return {-int64_t(reading.Priority), reading.Number}; }

void Run(AssetReading& reading, std::unique_lock<std::mutex>& lock) {
  reading.Reached = Stage::Running;
  lock.unlock();
  try {
    const PackedAsset& packed = *reading.Packed;
    PackedData data{packed.Path, packed.IsRaw ? Bytes() : reading.File->Read(packed), reading.File->Range(packed)};
    reading.Fill = (*reading.Read)(data);
  } catch (...) {
    reading.Error = std::current_exception();
  }
  lock.lock();
  reading.Reached = Stage::Done;
  s_done.notify_all();
}

// Each reading queues one task, which takes the best that there is by then.
void RunMostUrgent() {
  std::unique_lock lock(s_lock);
  while (!s_waiting.empty())
    // Let go before the lock is: once it has made an asset, only the main thread may be its last holder.
    if (const std::shared_ptr<AssetReading> reading = s_waiting.extract(s_waiting.begin()).mapped().lock())
      return Run(*reading, lock);
}
}  // namespace

namespace ReadingQueue {
void Add(const std::shared_ptr<AssetReading>& reading, std::shared_ptr<AssetContainer> file, std::exception_ptr error) {
  {
    const std::lock_guard lock(s_lock);
    reading->File = std::move(file);
    reading->Error = error;
    reading->Reached = error ? Stage::Done : Stage::Waiting;
    if (error) return;
    reading->Number = ++s_lastNumber;
    s_waiting.emplace(PlaceOf(*reading), reading);
  }
  detail::QueueTask(&RunMostUrgent);
}

void Hurry(AssetReading& reading, int priority) {
  const std::lock_guard lock(s_lock);
  if (priority <= reading.Priority) return;
  auto waiting = s_waiting.extract(PlaceOf(reading));
  reading.Priority = priority;
  if (!waiting) return;
  waiting.key() = PlaceOf(reading);
  s_waiting.insert(std::move(waiting));
}

Stage StageOf(const AssetReading& reading) {
  const std::lock_guard lock(s_lock);
  return reading.Reached;
}

void Finish(AssetReading& reading) {
  std::unique_lock lock(s_lock);
  if (s_waiting.erase(PlaceOf(reading))) Run(reading, lock);
  s_done.wait(lock, [&] { return reading.Reached == Stage::Done; });
}
}  // namespace ReadingQueue
