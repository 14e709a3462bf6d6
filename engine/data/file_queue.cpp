#include "data/file_queue.h"

#include <algorithm>
#include <vector>

#include "loop/tasks.h"

namespace {
bool IsBelow(std::string_view path, std::string_view folder) {
  return path.size() > folder.size() && path.starts_with(folder) && path[folder.size()] == '/';
}
bool Touch(std::string_view a, std::string_view b) { return a == b || IsBelow(a, b) || IsBelow(b, a); }
}  // namespace

void FileQueue::Add(Job job) {
  std::lock_guard lock(_lock);
  _waiting.push_back(std::move(job));
  if (std::exchange(_isDraining, true)) return;
  detail::QueueTask([this] { Drain(); });
}

void FileQueue::Drain() {
  std::unique_lock lock(_lock);
  while (!_waiting.empty()) {
    _done.wait(lock, [this] { return _running.empty(); });
    if (!_waiting.empty()) RunOne(lock, _waiting.begin());
  }
  _isDraining = false;
}

void FileQueue::RunOne(std::unique_lock<std::mutex>& lock, Jobs::iterator job) {
  _running.splice(_running.begin(), _waiting, job);
  lock.unlock();
  job->Run(*job);
  lock.lock();
  _running.clear();
  _done.notify_all();
}

// Work that concerns a path may depend on earlier work elsewhere: deleting a folder comes after the writes into it.
FileQueue::Jobs::iterator FileQueue::FirstConcerning(const std::string& path) {
  std::vector<std::string_view> concerned{path};
  auto first = _waiting.end();
  for (auto job = _waiting.end(); job != _waiting.begin();) {
    --job;
    if (std::none_of(concerned.begin(), concerned.end(), [&](auto known) { return Touch(known, job->Path); })) continue;
    concerned.push_back(job->Path);
    first = job;
  }
  return first;
}

void FileQueue::Settle(const std::string& path) {
  std::unique_lock lock(_lock);
  while (true) {
    _done.wait(lock, [this] { return _running.empty(); });
    const auto job = FirstConcerning(path);
    if (job == _waiting.end()) return;
    RunOne(lock, job);
  }
}

void FileQueue::Finish() {
  std::unique_lock lock(_lock);
  while (true) {
    _done.wait(lock, [this] { return _running.empty(); });
    if (_waiting.empty()) return;
    RunOne(lock, _waiting.begin());
  }
}

std::optional<FileQueue::Answer> FileQueue::Foresee(const std::string& path) {
  std::lock_guard lock(_lock);
  for (const Jobs* jobs : {&_waiting, &_running}) {
    for (auto job = jobs->rbegin(); job != jobs->rend(); ++job) {
      if (job->Is == Job::Write && job->Path == path && !job->Stop.stop_requested()) return Answer{job->Data};
      if (job->Is == Job::Delete && (job->Path == path || IsBelow(path, job->Path))) return Answer{};
    }
  }
  return {};
}
