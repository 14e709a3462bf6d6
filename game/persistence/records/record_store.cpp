#include "game/persistence/records/record_store.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "data/files.h"
#include "data/message_pack.h"
#include "data/save_clock.h"
#include "device/app.h"
#include "game/core/time/update_runner.h"
#include "game/persistence/records/kept_file.h"
#include "loop/session.h"
#include "loop/tasks.h"
#include "object/guard.h"

namespace {
constexpr const char *DamagedFolder = "Damaged/", *CopiesFolder = "Copies/", *NextStart = "NextStart/files.bytes";
constexpr std::array<std::string_view, 8> Folders = {
    "ObjectProxyData/",                   // things in rooms, and dolls
    "ProxyDescriptorList/",               // which of them stand in a layer
    "Inventory/",                         // trays
    "CharacterCustomizations/",           // outfits
    "Icons/",                             // pictures of dolls in them
    "com.vantor.vix.clothing-designer/",  // cloth and pictures of designs
    "NextStart/",                         // what it begins with
    DamagedFolder,
};
constexpr int PlacedAtOnce = 8;  // files: a game that ends meanwhile waits for no more, the journal has the others

std::string PathOf(const std::string& name) { return Files::JoinInside(Files::Path(Folder::Persistent), name); }
std::string JournalPath() { return PathOf("Unfinished.bytes"); }
KeptFile FileOf(const std::string& name) { return {PathOf(name), PathOf(CopiesFolder + name)}; }

using SharedBytes = std::shared_ptr<const Bytes>;

Request<> Done() {
  const Promise<> promise;
  const Request<> request = promise.Get();
  promise.Succeed();
  return request;
}

struct StoredFile {
  uint64_t Version = 0;
  bool Exists = false;
  bool IsPlaced = true;  // the disk has it and its copy under their names
  SharedBytes Sealed;    // until then; null: it has been removed
};

struct Change {
  std::string Name;
  SharedBytes Sealed;
  uint64_t Version;
};

// A commit writes one journal with all that does not yet stand in its file. Once that is on disk nothing can be lost:
// the files follow a few at a time, and then the journal goes. One that a run leaves behind is finished by the next.
class Store : public Object {
 public:
  Store() {
    const std::set<std::string> files = ListAll("");  // or an error: who cannot see them must not begin anew
    std::set<std::string> copies;
    Guarded(this, [&] { copies = ListAll(CopiesFolder); });
    for (const std::set<std::string>& names : {files, copies})  // whose file is lost still has its copy
      for (const std::string& name : names)
        if (!Exists(name)) _files[name] = {.Version = ++_lastVersion, .Exists = true};
    for (const std::string& name : files)
      if (!copies.contains(name)) Protect(name);
    FinishLastRun();
    PutWhatWasLeft();
    GatherDamaged();
    App::Keeping.Add(this, [] { RecordStore::Commit(); });
    UpdateRunner::UpdateCallback.Add(this, &Store::TryAgain);
  }

  RecordStore::Original FindOriginal;

  const std::map<std::string, StoredFile>& All() const { return _files; }
  const StoredFile* Find(const std::string& name) const {
    const auto found = _files.find(name);
    return found == _files.end() ? nullptr : &found->second;
  }

  bool Exists(const std::string& name) const {
    const StoredFile* file = Find(name);
    return file && file->Exists;
  }

  void Set(const std::string& name, std::optional<Bytes> data) {
    if (std::none_of(Folders.begin(), Folders.end(), [&](auto folder) { return name.starts_with(folder); }))
      throw ArgumentError("name", "Nothing that a child makes lies there: " + name);
    PathOf(name);  // refuses one that leads elsewhere
    _remains.erase(name);
    _files[name].Version = ++_lastVersion;
    Edit(name, std::move(data));
  }

  std::optional<Bytes> Read(const std::string& name) {
    const StoredFile* file = Find(name);
    if (!file || !file->Exists) return {};
    if (file->IsPlaced) {
      const KeptFile::Found found = FileOf(name).Read();
      if (found.Damage) Mend(name, file->Version, found);
      return found.Data;
    }
    Bytes data = *file->Sealed;
    KeptFile::Open(data);
    return data;
  }

  // The copy takes its place. That is no news for who knows the file.
  void Mend(const std::string& name, uint64_t version, const KeptFile::Found& found) {
    const StoredFile* file = Find(name);
    if (!file || file->Version != version || !file->IsPlaced) return;  // somebody was quicker
    Log::Error(name + (found.Damage->empty() ? " was lost" : " was damaged") +
               (found.Data ? ": its copy takes its place" : ", and so is its copy"));
    if (!found.Damage->empty()) Set(FreeNameFor(name), found.Damage);
    if (found.Data) return Edit(name, found.Data);
    Set(name, {});
    if (found.Damage->empty()) return;
    Bytes& remains = _remains[name] = *found.Damage;
    KeptFile::Open(remains);
  }
  std::optional<Bytes> Remains(const std::string& name) const {
    const auto found = _remains.find(name);
    return found == _remains.end() ? std::nullopt : std::optional(found->second);
  }

  // Takes it out of the way, and keeps it: somebody may still mend it.
  void SetAside(const std::string& name, const std::string& originalName) {
    if (!Exists(name)) return;
    if (std::optional<Bytes> data = Read(name)) Set(FreeNameFor(originalName), std::move(data));
    Set(name, {});
  }

  Request<> Commit() {
    const bool isAgain = _hasFailed || _journal.State() == RequestState::Failed;
    if (!_isChanged && !isAgain) return _journal;
    _isChanged = false;
    _hasFailed = false;
    GatherChanges();
    PackWriter out;
    out.Map(uint32_t(_changes.size()));
    for (const Change& change : _changes) {
      out.Text(change.Name);
      change.Sealed ? out.Binary(*change.Sealed) : out.Nil();
    }
    _isSafe = false;
    _journal = Files::WriteAsync(JournalPath(), out.Take());
    _clock.Follow(_journal);
    _journal.Completed().Add(this, &Store::OnJournalWritten);
    return _journal;
  }

  // Right behind a commit: puts everything in its place.
  void Finish() {
    _journal.Wait();
    if (_journal.State() == RequestState::Failed) return;
    GatherChanges();
    for (const Change& change : std::exchange(_changes, {})) {
      const KeptFile file = FileOf(change.Name);
      for (const std::string& path : {file.Path, file.CopyPath})
        change.Sealed ? Files::Write(path, *change.Sealed) : Files::Delete(path);
      NotePlaced(change);
    }
    Files::Delete(JournalPath());
  }

 private:
  static std::set<std::string> ListAll(const std::string& root) {
    std::set<std::string> names;
    for (const std::string_view folder : Folders)
      for (const std::string& name : Files::List(PathOf(root + std::string(folder)), true))
        names.insert(std::string(folder) + name);
    return names;
  }

  void TryAgain() {
    if (!_clock.IsDue()) return;
    _clock.Forget();
    RecordStore::Commit();
  }

  // One of a former version gets its checksum and its copy with the next commit.
  void Protect(const std::string& name) {
    KeptFile::Found found = FileOf(name).Read();
    if (found.Data) Edit(name, std::move(found.Data));
  }

  void Edit(const std::string& name, std::optional<Bytes> data) {
    StoredFile& file = _files[name];
    file.Exists = bool(data);
    file.IsPlaced = false;
    file.Sealed = data ? std::make_shared<Bytes>(KeptFile::Seal(std::move(*data))) : nullptr;
    _isChanged = true;
  }

  std::string FreeNameFor(const std::string& damaged) const {
    const std::string wanted = DamagedFolder + damaged;
    std::string kept = wanted;
    for (int copy = 2; Exists(kept); ++copy) kept = wanted + '~' + std::to_string(copy);
    return kept;
  }

  void GatherChanges() {
    _changes.clear();
    for (const auto& [name, file] : _files)
      if (!file.IsPlaced) _changes.push_back({name, file.Sealed, file.Version});
  }

  void FinishLastRun() {
    const std::optional<Bytes> journal = Files::Read(JournalPath());
    if (!journal) return;
    std::string damage;
    try {
      PackReader in(*journal);
      for (uint32_t left = in.Map(); left; --left) {
        const std::string name(in.Text());
        if (in.TryNil()) {
          Set(name, {});
          continue;
        }
        const ByteView sealed = in.Binary();
        Bytes data(sealed.begin(), sealed.end());
        if (KeptFile::Open(data) == KeptFile::Soundness::Damaged) {
          damage = name;  // stays as its file has it
        } else {
          Set(name, std::move(data));
        }
      }
    } catch (const Error& error) {
      damage = error.what();
    }
    if (!damage.empty()) {
      Log::Error("What the last run left to be finished is damaged: " + damage);
      Set(FreeNameFor("Unfinished.bytes"), journal);
    }
    GatherChanges();
    _isChanged = false;
    _isSafe = true;
    PlaceNext();
  }

  void PutWhatWasLeft() {
    const std::optional<Bytes> left = Read(NextStart);
    if (!left) return;
    Guarded(this, [&] {
      RecordStore::Changes files;
      PackReader in(*left);
      for (uint32_t count = in.Map(); count; --count) {
        std::optional<Bytes>& file = files[std::string(in.Text())];
        if (in.TryNil()) continue;
        const ByteView data = in.Binary();
        file.emplace(data.begin(), data.end());
      }
      for (auto& [name, data] : files) Set(name, std::move(data));
    });
    Set(NextStart, {});
  }

  // Former versions kept damaged trays and outfits beside the others.
  void GatherDamaged() {
    constexpr std::string_view Trays = "Inventory/Damaged/", Outfits = ".dat.damaged";
    std::vector<std::pair<std::string, std::string>> found;
    for (const auto& [name, file] : _files) {
      if (!file.Exists) continue;
      if (name.starts_with(Trays)) found.emplace_back(name, "Inventory/" + name.substr(Trays.size()) + ".bin");
      if (name.ends_with(Outfits)) found.emplace_back(name, name.substr(0, name.rfind('.')));
    }
    for (const auto& [name, originalName] : found) SetAside(name, originalName);
  }

  void OnJournalWritten(Request<> journal) {
    if (journal.State() == RequestState::Failed || !(journal == _journal)) return;  // a later one has all of it too
    _isSafe = true;
    PlaceNext();
  }

  void PlaceNext() {
    if (!_isSafe) return;
    for (; _placing < PlacedAtOnce && !_changes.empty(); _changes.pop_back()) {
      const Change& change = _changes.back();
      const KeptFile file = FileOf(change.Name);
      const auto place = [&](const std::string& path) {
        return change.Sealed ? Files::WriteAsync(path, *change.Sealed) : Files::DeleteAsync(path);
      };
      const Request<> placed = Requests::WhenAll({place(file.Path), place(file.CopyPath)});
      ++_placing;
      placed.Completed().Add(this, [this, change](Request<> request) {
        --_placing;
        request.State() == RequestState::Failed ? NoteFailure(request) : NotePlaced(change);
        PlaceNext();
      });
    }
    if (_placing > 0 || _hasFailed) return;
    _isSafe = false;
    Files::DeleteAsync(JournalPath());
  }

  void NotePlaced(const Change& change) {
    StoredFile& file = _files[change.Name];
    if (file.Version != change.Version) return;  // it has been put again
    file.IsPlaced = true;
    file.Sealed = nullptr;
    if (!file.Exists) DropEmptyFolder(change.Name.substr(0, change.Name.rfind('/')));
  }

  // Each design of a child has a folder of its own.
  void DropEmptyFolder(const std::string& folder) {
    for (auto file = _files.lower_bound(folder + '/'); file != _files.end(); ++file) {
      if (!file->first.starts_with(folder + '/')) break;
      if (file->second.Exists || !file->second.IsPlaced) return;
    }
    for (const std::string& path : {PathOf(folder), PathOf(CopiesFolder + folder)}) Files::DeleteAsync(path);
  }

  void NoteFailure(const Request<>& request) {
    Log::Exception(request.Error());
    _hasFailed = true;  // the journal stays, and the next commit has it all again
  }

  std::map<std::string, StoredFile> _files;
  std::map<std::string, Bytes> _remains;  // of lost ones, until they are put again
  uint64_t _lastVersion = 0;
  bool _isChanged = false;  // since the latest journal
  Request<> _journal = Done();
  SaveClock _clock;              // when to try again after one that failed
  bool _hasFailed = false;       // some of its files could not be placed
  bool _isSafe = false;          // the latest journal is on disk, so its files may follow
  std::vector<Change> _changes;  // in it, and not yet on their way
  int _placing = 0;
};

std::unique_ptr<Store> s_store;
const SessionReset s_recordStoreReset([] {
  s_store.reset();
  RecordStore::Committing.Clear();
});

Store& TheStore() {
  if (!s_store) s_store = std::make_unique<Store>();
  return *s_store;
}
}  // namespace

namespace RecordStore {
FrameEvent Committing;

void Put(const std::string& name, Bytes data) { TheStore().Set(name, std::move(data)); }

void Remove(const std::string& name) {
  if (Exists(name)) TheStore().Set(name, {});
}

bool Exists(const std::string& name) { return TheStore().Exists(name); }

std::optional<Bytes> Read(const std::string& name) { return TheStore().Read(name); }

Request<std::optional<Bytes>> ReadAsync(const std::string& name) {
  const StoredFile* file = TheStore().Find(name);
  if (file && file->Exists && file->IsPlaced)
    return RunInBackground([name, kept = FileOf(name), version = file->Version] {
      const KeptFile::Found found = kept.Read();
      if (found.Damage) Post([=] { TheStore().Mend(name, version, found); });
      return found.Data;
    });
  const Promise<std::optional<Bytes>> promise;
  Request<std::optional<Bytes>> known = promise.Get();
  promise.Succeed(Read(name));
  return known;
}

std::vector<std::string> List(std::string_view folder) {
  std::vector<std::string> names;
  for (const auto& [name, file] : TheStore().All())
    if (file.Exists && name.starts_with(folder)) names.push_back(name);
  return names;
}

void PutForNextStart(const Changes& files) {
  if (files.empty()) return Remove(NextStart);
  PackWriter out;
  out.Map(uint32_t(files.size()));
  for (const auto& [name, data] : files) out.Text(name), data ? out.Binary(*data) : out.Nil();
  Put(NextStart, out.Take());
}

uint64_t Version(const std::string& name) {
  const StoredFile* file = TheStore().Find(name);
  return file ? file->Version : 0;
}

Request<> Commit() {
  Store& store = TheStore();
  Committing();
  return store.Commit();
}

void Finish() {
  Commit();
  TheStore().Finish();
}

std::optional<Bytes> Replace(const std::string& damaged) {
  Store& store = TheStore();
  const std::optional<Bytes> data = store.Read(damaged);
  std::optional<Bytes> better = data ? FileOf(damaged).ReadCopy() : std::nullopt;
  store.SetAside(damaged, damaged);
  if ((!better || better == data) && store.FindOriginal) better = store.FindOriginal(damaged);
  if (!better || better == data) return {};
  Put(damaged, *better);
  return better;
}

std::optional<Bytes> Remains(const std::string& name) { return TheStore().Remains(name); }

void SetOriginals(Original find) { TheStore().FindOriginal = std::move(find); }
}  // namespace RecordStore
