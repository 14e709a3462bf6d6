#pragma once
// The queue behind Files: who changes what on disk, in which order. One worker makes the changes in the order of
// asking; reads go beside them. Whoever cannot wait does what concerns his path himself.
#include <condition_variable>
#include <functional>
#include <list>
#include <mutex>
#include <optional>
#include <stop_token>
#include <string>

#include "object/bytes.h"

class FileQueue {
 public:
  struct Job {
    enum Kind { Read, Write, Append, Delete } Is;
    std::string Path;
    Bytes Data{};  // to write or append
    std::stop_token Stop{};
    std::function<void(Job&)> Run;  // does the work and answers the request; throws nothing
    bool IsRunning = false;
  };

  void Add(Job job);
  void Settle(const std::string& path);  // returns when all that concerns this path is done, and waits for nothing else
  void Finish();

  // What is at a path once all queued work is done. None: the queue does not know; ask the disk.
  std::optional<bool> ForeseeExists(const std::string& path);
  struct Answer {
    std::optional<Bytes> Data;
  };
  std::optional<Answer> ForeseeData(const std::string& path);

 private:
  using Jobs = std::list<Job>;
  void MakeChanges();
  void ReadNext();
  Jobs::iterator FirstConcerning(const std::string& path, Jobs::iterator end);
  void RunOrAwait(std::unique_lock<std::mutex>& lock, Jobs::iterator job);
  const Job* LastThatDecides(const std::string& path) const;

  std::mutex _lock;
  std::condition_variable _done;
  Jobs _jobs;  // in the order of asking; each until it is done
  bool _isChanging = false;
};
