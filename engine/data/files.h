#pragma once
// The child's files. None is ever half written: data goes beside its target, is flushed, and takes its place in one
// step; a failed write leaves the old file as it was.
//
//   const std::string rooms = Files::JoinInside(Files::Path(Folder::Persistent), "rooms");
//   auto written = Files::WriteAsync(Files::JoinInside(rooms, name), Encode(record));    // encode first, then queue
//   co_await written;
//
// Queued writes are done in order by one worker, also if nobody keeps the request, and always before the program ends;
// reads go before those that don't concern them. The calls without a request see queued work as done already: a room
// that is entered again at once reads what it just wrote. They wait for nothing but work on their own path.
//
// Paths are texts with "/". Failures throw, or end the request with, an IoError.
#include <optional>
#include <stop_token>
#include <string>
#include <string_view>
#include <vector>

#include "loop/request.h"
#include "object/bytes.h"
#include "object/date_time.h"

enum class Folder {
  Internal,    // what a backup of the device must not carry to another one
  Persistent,  // what the child made
  Cache,       // what can be fetched again
  Packaged     // loose files that came with the game; never written
};

namespace Files {
constexpr std::string_view Utf8Mark = "\xEF\xBB\xBF";  // some programs begin a text with it; ReadText drops it

std::string Path(Folder root);
// The path of something below a folder. Refuses names that would lead out of it: every name that comes from a record,
// an archive, an address or a configuration goes through here, after its escapes have been resolved.
std::string JoinInside(std::string_view folder, std::string_view relative);

bool Exists(const std::string& path);                          // a file or a folder
std::optional<uint64_t> Size(const std::string& path);         // in bytes; none: no such file
std::optional<Bytes> Read(const std::string& path);            // none: no such file
std::optional<std::string> ReadText(const std::string& path);  // up to 16 MB: settings, tables, saved values
void Write(const std::string& path, ByteView data);            // makes the folders that it needs
void WriteText(const std::string& path, std::string_view text, bool mark = false);  // with Utf8Mark in front
void Copy(const std::string& from, const std::string& to);
void Rename(const std::string& from, const std::string& to);  // within a folder; also what cannot be read
void Delete(const std::string& path);                         // a file or a whole tree; none there is fine
std::vector<std::string> List(const std::string& folder, bool recursive = false);  // files, relative to it, in order
DateTime WriteTime(const std::string& path);                                       // unset if there is none
bool CanWriteIn(const std::string& folder);  // which it makes; false: another account's, or a disk that is only read

Request<std::optional<Bytes>> ReadAsync(const std::string& path);
Request<> WriteAsync(const std::string& path, Bytes data,
                     std::stop_token stop = {});  // stopped: the target stays as it was
Request<> DeleteAsync(const std::string& path);

// For what is too large to be held, or comes over hours: pieces are added to a file beside, which may end anywhere, and
// the whole one then takes its place. That waits until the disk has all of it: call it on a worker.
Request<> AppendAsync(const std::string& path, Bytes piece);
void PutInPlace(const std::string& from, const std::string& to);

void Finish();                         // returns when all queued work is done
void Finish(const std::string& path);  // or what concerns this path: before something else than Files opens it

// Everything that a run keeps lies below its profile. Without one it gets an empty profile that is thrown away.
void UseProfile(const std::string& folder);
const std::string& Profile();
std::string PlayersProfile();                 // where the desktop keeps what belongs to its user
void UsePackaged(const std::string& folder);  // without it: "assets" where the program was started
}  // namespace Files
