#pragma once
// The queue behind Files: who changes what on disk, in which order.
#include <condition_variable>
#include <functional>
#include <list>
#include <mutex>
#include <optional>
#include <stop_token>
#include <string>

#include "data/bytes.h"

class FileQueue {
 public:
  struct Job {
    enum Kind { Read, Write, Delete } Is;
    std::string Path;
    Bytes Data{};  // of a write
    std::stop_token Stop{};
    std::function<void(Job&)> Run;  // does the work and answers the request; throws nothing
  };

  void Add(Job job);
  void Settle(const std::string& path);  // does all queued work that concerns this path, here and now
  void Finish();

  // What a read would find once all queued work is done. None: the queue does not know; ask the disk.
  struct Answer {
    std::optional<Bytes> Data;
  };
  std::optional<Answer> Foresee(const std::string& path);

 private:
  using Jobs = std::list<Job>;
  void Drain();
  void RunOne(std::unique_lock<std::mutex>& lock, Jobs::iterator job);
  Jobs::iterator FirstConcerning(const std::string& path);

  std::mutex _lock;
  std::condition_variable _done;
  Jobs _waiting;
  Jobs _running;  // one at most
  bool _isDraining = false;
};
