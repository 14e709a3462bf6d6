#include "loop/tasks.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>

#include "loop/loop_parts.h"
#include "loop/time.h"

namespace {
class Workers {
 public:
  void Queue(std::function<void()> task, int frame) {
    std::lock_guard lock(_lock);
    if (_threads.empty()) Start();
    _tasks.push_back({std::move(task), frame});
    ++_unfinished[frame];
    _wake.notify_one();
  }

  void FinishBefore(int frame) {
    std::unique_lock lock(_lock);
    _finished.wait(lock, [&] { return _unfinished.empty() || _unfinished.begin()->first >= frame; });
  }

  bool HasBefore(int frame) {
    std::lock_guard lock(_lock);
    return !_unfinished.empty() && _unfinished.begin()->first < frame;
  }

  ~Workers() {
    {
      std::lock_guard lock(_lock);
      _isEnding = true;
    }
    _wake.notify_all();
    for (std::thread& thread : _threads) thread.join();
  }

 private:
  struct Task {
    std::function<void()> Run;
    int Frame;
  };

  void Start() {
    const unsigned count = std::clamp(std::thread::hardware_concurrency(), 3u, 5u) - 1;  // one may wait for the disk
    for (unsigned i = 0; i < count; ++i) _threads.emplace_back([this] { Work(); });
  }

  void Work() {
    std::unique_lock lock(_lock);
    while (true) {
      _wake.wait(lock, [this] { return _isEnding || !_tasks.empty(); });
      if (_tasks.empty()) return;
      Task task = std::move(_tasks.front());
      _tasks.pop_front();
      lock.unlock();
      task.Run();
      task.Run = nullptr;
      lock.lock();
      if (--_unfinished[task.Frame] == 0) _unfinished.erase(task.Frame);
      _finished.notify_all();
    }
  }

  std::mutex _lock;
  std::condition_variable _wake, _finished;
  std::deque<Task> _tasks;
  std::map<int, int> _unfinished;  // frame that began them -> how many
  std::vector<std::thread> _threads;
  bool _isEnding = false;
};

Workers& TheWorkers() {
  static Workers workers;
  return workers;
}
}  // namespace

void detail::QueueTask(std::function<void()> task) { TheWorkers().Queue(std::move(task), Time::Frame()); }

namespace LoopParts {
void FinishEarlierTasks() { TheWorkers().FinishBefore(Time::Frame()); }
bool HasEarlierTasks() { return TheWorkers().HasBefore(Time::Frame()); }
void FinishTasks() { TheWorkers().FinishBefore(std::numeric_limits<int>::max()); }
}  // namespace LoopParts
