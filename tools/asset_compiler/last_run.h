#pragma once
// LastRun: a run that finds everything as the last one left it has nothing to do. Goes by the sizes and times of the
// files that a run could read, and of those that it writes.
//
//   const LastRun last(output + ".last", {sources, code}, {output});
//   if (const std::optional<std::string> told = last.Told()) return Print(*told);
//   ...
//   last.Remember("9000 assets");
#include <optional>
#include <string>
#include <vector>

class LastRun {
 public:
  LastRun(std::string record, const std::vector<std::string>& read, std::vector<std::string> written);
  std::optional<std::string> Told() const;  // what it had to say; none when something is new
  void Remember(const std::string& told) const;

 private:
  std::string Stamp() const;

  std::string _record, _read;         // _read: as it was before this run, which may take long
  std::vector<std::string> _written;  // folders
};
