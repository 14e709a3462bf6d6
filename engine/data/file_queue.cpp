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
  _jobs.push_back(std::move(job));
  if (_jobs.back().Is == Job::Read) return detail::QueueTask([this] { ReadNext(); });
  if (std::exchange(_isChanging, true)) return;
  detail::QueueTask([this] { MakeChanges(); });
}

void FileQueue::MakeChanges() {
  std::unique_lock lock(_lock);
  const auto first = [this] {
    return std::find_if(_jobs.begin(), _jobs.end(), [](const Job& job) { return job.Is != Job::Read; });
  };
  for (auto change = first(); change != _jobs.end(); change = first())
    RunOrAwait(lock, FirstConcerning(change->Path, std::next(change)));
  _isChanging = false;
}

// One read for each that was asked for, unless somebody has done it already.
void FileQueue::ReadNext() {
  std::unique_lock lock(_lock);
  const auto first = [this] {
    return std::find_if(_jobs.begin(), _jobs.end(),
                        [](const Job& job) { return job.Is == Job::Read && !job.IsRunning; });
  };
  for (auto read = first(); read != _jobs.end(); read = first()) {
    const auto next = FirstConcerning(read->Path, std::next(read));
    const bool isIt = next == read;
    RunOrAwait(lock, next);
    if (isIt) return;
  }
}

// Work that concerns a path may depend on earlier work elsewhere: deleting a folder comes after the writes into it.
FileQueue::Jobs::iterator FileQueue::FirstConcerning(const std::string& path, Jobs::iterator end) {
  std::vector<std::string_view> concerned{path};
  auto first = _jobs.end();
  for (auto job = end; job != _jobs.begin();) {
    --job;
    if (std::none_of(concerned.begin(), concerned.end(), [&](auto known) { return Touch(known, job->Path); })) continue;
    concerned.push_back(job->Path);
    first = job;
  }
  return first;
}

// Only for a job that no earlier one concerns: it may run beside all others.
void FileQueue::RunOrAwait(std::unique_lock<std::mutex>& lock, Jobs::iterator job) {
  if (job->IsRunning) return _done.wait(lock);
  job->IsRunning = true;
  lock.unlock();
  job->Run(*job);
  lock.lock();
  _jobs.erase(job);
  _done.notify_all();
}

void FileQueue::Settle(const std::string& path) {
  std::unique_lock lock(_lock);
  const auto first = [&] { return FirstConcerning(path, _jobs.end()); };
  for (auto job = first(); job != _jobs.end(); job = first()) RunOrAwait(lock, job);
}

void FileQueue::Finish() {
  std::unique_lock lock(_lock);
  while (!_jobs.empty()) RunOrAwait(lock, _jobs.begin());
}

const FileQueue::Job* FileQueue::LastThatDecides(const std::string& path) const {
  const auto decides = [&](const Job& job) {
    if (job.Is == Job::Write || job.Is == Job::Append)
      return !job.Stop.stop_requested() && (job.Path == path || IsBelow(job.Path, path));
    return job.Is == Job::Delete && (job.Path == path || IsBelow(path, job.Path));
  };
  const auto last = std::find_if(_jobs.rbegin(), _jobs.rend(), decides);
  return last == _jobs.rend() ? nullptr : &*last;
}

std::optional<bool> FileQueue::ForeseeExists(const std::string& path) {
  std::lock_guard lock(_lock);
  const Job* last = LastThatDecides(path);
  return last ? std::optional(last->Is != Job::Delete) : std::nullopt;
}

std::optional<FileQueue::Answer> FileQueue::ForeseeData(const std::string& path) {
  std::unique_lock lock(_lock);
  const Job* last = LastThatDecides(path);
  if (!last) return {};
  if (last->Is == Job::Append && last->Path == path) {  // only the disk has it in one piece
    lock.unlock();
    Settle(path);
    return {};
  }
  return last->Is == Job::Write && last->Path == path ? Answer{last->Data} : Answer{};
}
