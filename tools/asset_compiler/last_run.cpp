#include "tools/asset_compiler/last_run.h"

#include <sys/stat.h>

#include "data/files.h"
#include "tools/asset_compiler/compile_cache.h"

namespace {
// By when it was last changed in any way: nobody can set that time, as those do who copy files with their dates.
std::string Describe(const std::string& file) {
  struct stat about {};
  stat(file.c_str(), &about);
  std::string all = file;
  for (const int64_t part : {about.st_size, about.st_ctim.tv_sec, about.st_ctim.tv_nsec})
    all += ' ' + std::to_string(part);
  return all + '\n';
}

std::string StampOf(const std::vector<std::string>& folders) {
  std::string all = Describe("/proc/self/exe");  // the program may be newer than what it has made
  for (const std::string& folder : folders)
    for (const std::string& file : Files::List(folder, true)) all += Describe(folder + '/' + file);
  return StampOfBytes(AsBytes(all));
}
}  // namespace

LastRun::LastRun(std::string record, const std::vector<std::string>& read, std::vector<std::string> written)
    : _record(std::move(record)), _read(StampOf(read)), _written(std::move(written)) {}

std::string LastRun::Stamp() const { return _read + StampOf(_written); }

std::optional<std::string> LastRun::Told() const {
  const std::string known = Files::ReadText(_record).value_or(""), stamp = Stamp();
  if (!known.starts_with(stamp)) return {};
  return known.substr(stamp.size());
}

void LastRun::Remember(const std::string& told) const { Files::WriteText(_record, Stamp() + told); }
