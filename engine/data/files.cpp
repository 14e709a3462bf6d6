#include "data/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <limits>

#include "data/file_queue.h"
#include "loop/session.h"
#include "object/error.h"

namespace fs = std::filesystem;

namespace {
constexpr std::string_view NewSuffix = "~new";

FileQueue& Queue() {
  static FileQueue queue;
  return queue;
}

[[noreturn]] void Fail(const char* doing, const std::string& path, int error = errno) {
  throw IoError(std::string(doing) + " " + path + " failed: " + std::strerror(error));
}

class OpenFile {
 public:
  OpenFile(const std::string& path, int flags) : _path(path), _number(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
  OpenFile(const OpenFile&) = delete;
  ~OpenFile() {
    if (_number >= 0) close(_number);
  }
  explicit operator bool() const { return _number >= 0; }
  int Number() const { return _number; }

  void Write(ByteView data) {
    while (!data.empty()) {
      const ssize_t count = write(_number, data.data(), data.size());
      if (count < 0 && errno == EINTR) continue;
      if (count < 0) Fail("Writing", _path);
      data = data.subspan(size_t(count));
    }
  }
  void Flush() {
    if (fsync(_number)) Fail("Writing", _path);
  }
  void Close() {  // some file systems only now tell that the disk is full
    if (close(std::exchange(_number, -1))) Fail("Writing", _path);
  }

 private:
  std::string _path;
  int _number;
};

// A file's new name is safe only once its folder is.
void FlushFolderOf(const std::string& path) {
  const OpenFile folder(fs::path(path).parent_path().string(), O_RDONLY | O_DIRECTORY);
  if (folder) fsync(folder.Number());
}

void MakeFolderOf(const std::string& path) {
  std::error_code error;
  if (const fs::path folder = fs::path(path).parent_path(); !folder.empty()) fs::create_directories(folder, error);
  if (error) Fail("Making the folder of", path, error.value());
}

// Writes beside the target, because a rename does not cross volumes.
template <class Fill>
void Replace(const std::string& path, const std::stop_token& stop, Fill fill) {
  const std::string fresh = path + std::string(NewSuffix);
  try {
    MakeFolderOf(path);
    OpenFile file(fresh, O_WRONLY | O_CREAT | O_TRUNC);
    if (!file) Fail("Writing", path);
    fill(file);
    file.Flush();
    file.Close();
    if (stop.stop_requested()) {
      unlink(fresh.c_str());
      return;
    }
    if (rename(fresh.c_str(), path.c_str())) Fail("Writing", path);
  } catch (...) {
    unlink(fresh.c_str());
    throw;
  }
  FlushFolderOf(path);
}

std::optional<Bytes> ReadFromDisk(const std::string& path, size_t most = std::numeric_limits<size_t>::max()) {
  const OpenFile file(path, O_RDONLY | O_NONBLOCK);
  if (!file) {
    if (errno == ENOENT || errno == ENOTDIR) return {};
    Fail("Reading", path);
  }
  struct stat about;
  if (fstat(file.Number(), &about)) Fail("Reading", path);
  if (!S_ISREG(about.st_mode)) return {};  // a pipe would keep the game waiting for ever
  if (size_t(about.st_size) > most) Fail("Reading", path, EFBIG);
  constexpr size_t Unknown = 4096;                                  // the system's own files say that they are empty
  Bytes data(about.st_size ? size_t(about.st_size) + 1 : Unknown);  // one more, to notice the end
  size_t filled = 0;
  while (true) {
    if (filled == data.size()) data.resize(2 * data.size());
    const ssize_t count = read(file.Number(), data.data() + filled, data.size() - filled);
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) Fail("Reading", path);
    if (count == 0) break;
    filled += size_t(count);
  }
  data.resize(filled);
  return data;
}

void DeleteFromDisk(const std::string& path) {
  std::error_code error;
  fs::remove_all(path, error);
  if (error) Fail("Deleting", path, error.value());
  unlink((path + std::string(NewSuffix)).c_str());
  FlushFolderOf(path);
}

// One spelling for each path, because the queue compares them.
std::string Clean(const std::string& path) {
  const bool isClean = path.find("//") == path.npos && path.find("/.") == path.npos && !path.ends_with('/');
  if (isClean && path.starts_with('/')) return path;
  std::string clean = fs::path(path).lexically_normal().string();
  if (clean.size() > 1 && clean.ends_with('/')) clean.pop_back();
  return clean;
}

bool IsUnfinished(const std::string& name) { return name.ends_with(NewSuffix); }

template <class T, class Work>
Request<T> Enqueue(FileQueue::Job job, Work work) {
  const Promise<T> promise;
  job.Run = [promise, work = std::move(work)](FileQueue::Job& self) {
    try {
      if constexpr (std::is_void_v<T>) {
        work(self);
        promise.Succeed();
      } else {
        promise.Succeed(work(self));
      }
    } catch (...) {
      promise.Fail(std::current_exception());
    }
  };
  Request<T> request = promise.Get();
  Queue().Add(std::move(job));
  return request;
}

struct {
  std::string Folder;
  bool IsThrownAway = false;
} s_profile;
std::string s_packaged;

std::string FreshProfile() {
  std::string folder = (fs::temp_directory_path() / "doll-house-XXXXXX").string();
  if (!mkdtemp(folder.data())) Fail("Making", folder);
  return folder;
}

void ForgetProfile() {
  Files::Finish();
  if (s_profile.IsThrownAway) {
    std::error_code ignored;
    fs::remove_all(s_profile.Folder, ignored);
  }
  s_profile = {};
}

const EnginePart s_filesPart(PartOrder::Files, nullptr, &ForgetProfile);
}  // namespace

namespace Files {
void UseProfile(const std::string& folder) {
  ForgetProfile();
  s_profile.Folder = fs::absolute(folder).lexically_normal().string();
}

const std::string& Profile() {
  if (s_profile.Folder.empty()) s_profile = {.Folder = FreshProfile(), .IsThrownAway = true};
  return s_profile.Folder;
}

std::string PlayersProfile() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/') return std::string(data) + "/doll-house";
  const char* home = std::getenv("HOME");
  return std::string(home ? home : ".") + "/.local/share/doll-house";
}

void UsePackaged(const std::string& folder) { s_packaged = fs::absolute(folder).lexically_normal().string(); }

std::string Path(Folder root) {
  switch (root) {
    case Folder::Internal: return Profile() + "/internal";
    case Folder::Persistent: return Profile() + "/persistent";
    case Folder::Cache: return Profile() + "/cache";
    case Folder::Packaged:
      if (s_packaged.empty()) UsePackaged("assets");
      return s_packaged;
  }
  throw ArgumentError("root");
}

std::string JoinInside(std::string_view folder, std::string_view relative) {
  const auto refuse = [&](const char* why) { throw ArgumentError("relative", why + (": " + std::string(relative))); };
  if (relative.empty()) refuse("An empty name");
  if (relative.front() == '/') refuse("Not a relative path");
  if (relative.find('\\') != std::string_view::npos || relative.find('\0') != std::string_view::npos)
    refuse("A forbidden character");
  for (size_t start = 0; start <= relative.size();) {
    const size_t end = std::min(relative.find('/', start), relative.size());
    if (relative.substr(start, end - start) == "..") refuse("A path that leads out of its folder");
    start = end + 1;
  }
  if (relative.ends_with(NewSuffix)) refuse("A name kept for unfinished files");
  std::string path(folder);
  if (!path.ends_with('/')) path += '/';
  return path.append(relative);
}

bool Exists(const std::string& path) {
  if (IsUnfinished(path)) return false;
  if (const auto answer = Queue().ForeseeExists(Clean(path))) return *answer;
  std::error_code ignored;
  return fs::exists(path, ignored);
}

std::optional<uint64_t> Size(const std::string& path) {
  Queue().Settle(Clean(path));
  struct stat about;
  if (stat(path.c_str(), &about) || !S_ISREG(about.st_mode)) return {};
  return uint64_t(about.st_size);
}

std::optional<Bytes> Read(const std::string& path) {
  if (auto answer = Queue().ForeseeData(Clean(path))) return std::move(answer->Data);
  return ReadFromDisk(path);
}

std::optional<std::string> ReadText(const std::string& path) {
  constexpr size_t LargestText = 16 << 20;
  const auto answer = Queue().ForeseeData(Clean(path));
  const auto data = answer ? answer->Data : ReadFromDisk(path, LargestText);
  if (!data) return {};
  std::string_view text = AsText(*data);
  if (text.starts_with(Utf8Mark)) text.remove_prefix(Utf8Mark.size());
  return std::string(text);
}

void Write(const std::string& path, ByteView data) {
  Queue().Settle(Clean(path));
  Replace(path, {}, [&](OpenFile& file) { file.Write(data); });
}

void WriteText(const std::string& path, std::string_view text, bool mark) {
  Write(path, AsBytes(mark ? std::string(Utf8Mark).append(text) : text));
}

void Copy(const std::string& from, const std::string& to) {
  Queue().Settle(Clean(from));
  Queue().Settle(Clean(to));
  const OpenFile source(from, O_RDONLY | O_NONBLOCK);
  struct stat about;
  if (!source || fstat(source.Number(), &about)) Fail("Reading", from);
  if (!S_ISREG(about.st_mode)) Fail("Reading", from, EINVAL);
  Replace(to, {}, [&](OpenFile& file) {
    Bytes buffer(256 * 1024);
    while (const ssize_t count = read(source.Number(), buffer.data(), buffer.size())) {
      if (count < 0 && errno != EINTR) Fail("Reading", from);
      if (count > 0) file.Write({buffer.data(), size_t(count)});
    }
  });
}

void Rename(const std::string& from, const std::string& to) {
  Queue().Settle(Clean(from));
  Queue().Settle(Clean(to));
  if (rename(from.c_str(), to.c_str())) Fail("Renaming", from);
  FlushFolderOf(to);
}

void PutInPlace(const std::string& from, const std::string& to) {
  Queue().Settle(Clean(from));
  Queue().Settle(Clean(to));
  {
    OpenFile file(from, O_WRONLY);
    if (!file) Fail("Reading", from);
    file.Flush();
    file.Close();
  }
  MakeFolderOf(to);
  if (rename(from.c_str(), to.c_str())) Fail("Writing", to);
  FlushFolderOf(to);
}

void Delete(const std::string& path) {
  Queue().Settle(Clean(path));
  DeleteFromDisk(path);
}

std::vector<std::string> List(const std::string& folder, bool recursive) {
  Queue().Settle(Clean(folder));
  std::vector<std::string> names;
  std::error_code error;
  const std::string root = folder.ends_with('/') ? folder : folder + '/';
  for (fs::recursive_directory_iterator entry(root, error), end; !error && entry != end; entry.increment(error)) {
    if (entry->is_directory(error)) {
      if (!recursive) entry.disable_recursion_pending();
      continue;
    }
    std::string name = entry->path().string().substr(root.size());
    if (!IsUnfinished(name)) names.push_back(std::move(name));
  }
  if (error && error != std::errc::no_such_file_or_directory) Fail("Listing", folder, error.value());
  std::sort(names.begin(), names.end());
  return names;
}

DateTime WriteTime(const std::string& path) {
  Queue().Settle(Clean(path));
  struct stat about;
  if (stat(path.c_str(), &about)) return {};
  return DateTime{DateTime::FromUnix(double(about.st_mtim.tv_sec)).Ticks + about.st_mtim.tv_nsec / 100};
}

bool CanWriteIn(const std::string& folder) {
  std::error_code ignored;
  fs::create_directories(folder, ignored);
  return access((folder + "/").c_str(), W_OK) == 0;
}

Request<std::optional<Bytes>> ReadAsync(const std::string& path) {
  return Enqueue<std::optional<Bytes>>({.Is = FileQueue::Job::Read, .Path = Clean(path)},
                                       [](FileQueue::Job& job) { return ReadFromDisk(job.Path); });
}

Request<> WriteAsync(const std::string& path, Bytes data, std::stop_token stop) {
  return Enqueue<void>(
      {.Is = FileQueue::Job::Write, .Path = Clean(path), .Data = std::move(data), .Stop = std::move(stop)},
      [](FileQueue::Job& job) {
        if (!job.Stop.stop_requested()) Replace(job.Path, job.Stop, [&](OpenFile& file) { file.Write(job.Data); });
      });
}

Request<> DeleteAsync(const std::string& path) {
  return Enqueue<void>({.Is = FileQueue::Job::Delete, .Path = Clean(path)},
                       [](FileQueue::Job& job) { DeleteFromDisk(job.Path); });
}

Request<> AppendAsync(const std::string& path, Bytes piece) {
  return Enqueue<void>({.Is = FileQueue::Job::Append, .Path = Clean(path), .Data = std::move(piece)},
                       [](FileQueue::Job& job) {
                         MakeFolderOf(job.Path);
                         OpenFile file(job.Path, O_WRONLY | O_CREAT | O_APPEND);
                         if (!file) Fail("Writing", job.Path);
                         file.Write(job.Data);
                         file.Close();
                       });
}

void Finish() { Queue().Finish(); }
void Finish(const std::string& path) { Queue().Settle(Clean(path)); }
}  // namespace Files
