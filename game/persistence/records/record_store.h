#pragma once
// RecordStore: the files of all that a child has made: rooms and how each thing in them was left, trays, outfits,
// pictures.
//
//   RecordStore::Put(design.TexturePath(), picture);
//   ItemCollection::Save(designs);                   // puts its file, as all do that save something
//   Request<> safe = RecordStore::Commit();
//   co_await safe;
//   if (safe.State() == RequestState::Succeeded) Celebrate();
//
// What is put or removed is seen by every read at once, and lies in memory until the next commit, whoever asks for it.
// That makes all of it one change on disk, the rooms' changes with it: whenever the process dies, the next start finds
// everything as one commit left it, never half. Rooms are committed as they are saved or left, and all at the game's
// pause and end: who needs no answer, and can bear the loss of a minute, need not commit.
// A commit that fails, on a full disk, loses nothing: it is tried again by itself, and takes later changes along.
//
// Names are relative to the folder of what the child made: "ObjectProxyData/GUID.bytes". These files are read and
// written through here only.
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/core/time/frame_event.h"
#include "loop/request.h"
#include "object/bytes.h"

namespace RecordStore {
void Put(const std::string& name, Bytes data);
void Remove(const std::string& name);

bool Exists(const std::string& name);                // without a look at the disk
std::optional<Bytes> Read(const std::string& name);  // none: no such file
Request<std::optional<Bytes>> ReadAsync(const std::string& name);
std::vector<std::string> List(std::string_view folder);  // names, in order

// Another number after every Put and Remove of this name, never the same again in a run; 0 for what never was. Whoever
// keeps it knows whether somebody else has written since.
uint64_t Version(const std::string& name);

// Raised at the beginning of each commit: whoever holds changes puts them now. So a thing that was just carried from
// one tray to the other is in one of their files, whoever asked for the commit, and whenever.
extern FrameEvent Committing;

// What the next start finds in these files, if this run ends before it has come to write them: by an accident, or since
// nobody has played on. The latest ones count; none: all has come to its end. Like all else it is safe with a commit.
using Changes = std::map<std::string, std::optional<Bytes>>;  // by name; none: the file goes
void PutForNextStart(const Changes& files);

// Ends when all is safe on disk. Wait() for it where no further frame may come; the game's pause and end do so here.
Request<> Commit();
void Finish();  // commits, and returns when all stands in its files

// For a file that nobody understands: it is kept under another name, and its copy or what the room came with takes its
// place. That is returned, if there is any. Files that were damaged on the disk have already got their copy's bytes.
std::optional<Bytes> Replace(const std::string& damaged);
// What was found of a file that this run has lost together with its copy: whoever understands it may still save a part.
std::optional<Bytes> Remains(const std::string& name);
using Original = std::function<std::optional<Bytes>(const std::string& name)>;
void SetOriginals(Original find);  // of the room that is open; an empty function for none
}  // namespace RecordStore
