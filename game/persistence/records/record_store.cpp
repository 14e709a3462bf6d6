#include "game/persistence/records/record_store.h"

#include <algorithm>
#include <array>
#include <map>

#include "data/files.h"
#include "data/message_pack.h"
#include "device/app.h"
#include "loop/session.h"
#include "object/guard.h"

namespace {
constexpr const char* DamagedFolder = "Damaged/";
constexpr std::array<std::string_view, 7> Folders = {
    "ObjectProxyData/",                   // things in rooms, and dolls
    "ProxyDescriptorList/",               // which of them stand in a layer
    "Inventory/",                         // trays
    "CharacterCustomizations/",           // outfits
    "Icons/",                             // pictures of dolls in them
    "com.vantor.vix.clothing-designer/",  // cloth and pictures of designs
    DamagedFolder,
};
constexpr int PlacedAtOnce = 8;  // files: a game that ends meanwhile waits for no more, the journal has the others

std::string PathOf(const std::string& name) { return Files::JoinInside(Files::Path(Folder::Persistent), name); }
std::string JournalPath() { return PathOf("Unfinished.bytes"); }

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
  bool IsPlaced = true;  // the disk has it under its name
  SharedBytes Data;      // until then; null: it has been removed
};

struct Change {
  std::string Name;
  SharedBytes Data;
  uint64_t Version;
};

// A commit writes one journal with all that does not yet stand in its file. Once that is on disk nothing can be lost:
// the files follow a few at a time, and then the journal goes. One that a run leaves behind is finished by the next.
class Store : public Object {
 public:
  Store() {
    const std::string root = Files::Path(Folder::Persistent) + '/';
    for (const std::string_view folder : Folders)
      for (const std::string& name : Files::List(root + std::string(folder), true))
        _files[std::string(folder) + name] = {.Version = ++_lastVersion, .Exists = true};
    _committed = _lastVersion;
    FinishLastRun();
    GatherDamaged();
    App::Keeping.Add(this, [] { RecordStore::Commit(); });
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

  void Set(const std::string& name, SharedBytes data) {
    if (std::none_of(Folders.begin(), Folders.end(), [&](auto folder) { return name.starts_with(folder); }))
      throw ArgumentError("name", "Nothing that a child makes lies there: " + name);
    PathOf(name);  // refuses one that leads elsewhere
    const bool exists = bool(data);
    _files[name] = {.Version = ++_lastVersion, .Exists = exists, .IsPlaced = false, .Data = std::move(data)};
  }

  std::optional<Bytes> Read(const std::string& name) const {
    const StoredFile* file = Find(name);
    if (!file || !file->Exists) return {};
    return file->IsPlaced ? Files::Read(PathOf(name)) : *file->Data;
  }

  // Takes it out of the way, and keeps it: somebody may still mend it.
  void SetAside(const std::string& name, const std::string& originalName) {
    if (!Exists(name)) return;
    const std::string wanted = DamagedFolder + originalName;
    std::string kept = wanted;
    for (int copy = 2; Exists(kept); ++copy) kept = wanted + '~' + std::to_string(copy);
    if (std::optional<Bytes> data = Read(name)) Set(kept, std::make_shared<Bytes>(std::move(*data)));
    Set(name, nullptr);
  }

  Request<> Commit() {
    const bool isAgain = _hasFailed || _journal.State() == RequestState::Failed;
    if (_committed == _lastVersion && !isAgain) return _journal;
    _committed = _lastVersion;
    _hasFailed = false;
    GatherChanges();
    PackWriter out;
    out.Map(uint32_t(_changes.size()));
    for (const Change& change : _changes) {
      out.Text(change.Name);
      change.Data ? out.Binary(*change.Data) : out.Nil();
    }
    _isSafe = false;
    _journal = Files::WriteAsync(JournalPath(), out.Take());
    _journal.Completed().Add(this, &Store::OnJournalWritten);
    return _journal;
  }

  // Right behind a commit: puts everything in its place.
  void Finish() {
    _journal.Wait();
    if (_journal.State() == RequestState::Failed) return;
    GatherChanges();
    for (const Change& change : std::exchange(_changes, {})) {
      change.Data ? Files::Write(PathOf(change.Name), *change.Data) : Files::Delete(PathOf(change.Name));
      NotePlaced(change);
    }
    Files::Delete(JournalPath());
  }

 private:
  void GatherChanges() {
    _changes.clear();
    for (const auto& [name, file] : _files)
      if (!file.IsPlaced) _changes.push_back({name, file.Data, file.Version});
  }

  void FinishLastRun() {
    const std::optional<Bytes> journal = Files::Read(JournalPath());
    if (!journal) return;
    try {
      PackReader in(*journal);
      for (uint32_t left = in.Map(); left; --left) {
        const std::string name(in.Text());
        if (in.TryNil()) {
          Set(name, nullptr);
        } else {
          const ByteView data = in.Binary();
          Set(name, std::make_shared<Bytes>(data.begin(), data.end()));
        }
      }
    } catch (const Error& error) {
      Log::Error("What the last run left to be finished is damaged: " + std::string(error.what()));
    }
    GatherChanges();
    _committed = _lastVersion;
    _isSafe = true;
    PlaceNext();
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
    if (journal.State() == RequestState::Failed) Log::Exception(journal.Error());
    if (journal.State() == RequestState::Failed || !(journal == _journal)) return;  // a later one has all of it too
    _isSafe = true;
    PlaceNext();
  }

  void PlaceNext() {
    if (!_isSafe) return;
    for (; _placing < PlacedAtOnce && !_changes.empty(); _changes.pop_back()) {
      const Change& change = _changes.back();
      const std::string path = PathOf(change.Name);
      const Request<> placed = change.Data ? Files::WriteAsync(path, *change.Data) : Files::DeleteAsync(path);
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
    file.Data = nullptr;
  }

  void NoteFailure(const Request<>& request) {
    Log::Exception(request.Error());
    _hasFailed = true;  // the journal stays, and the next commit has it all again
  }

  std::map<std::string, StoredFile> _files;
  uint64_t _lastVersion = 0;
  uint64_t _committed = 0;  // the version up to which the latest journal goes
  Request<> _journal = Done();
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

void Put(const std::string& name, Bytes data) { TheStore().Set(name, std::make_shared<Bytes>(std::move(data))); }

void Remove(const std::string& name) {
  if (Exists(name)) TheStore().Set(name, nullptr);
}

bool Exists(const std::string& name) { return TheStore().Exists(name); }

std::optional<Bytes> Read(const std::string& name) { return TheStore().Read(name); }

Request<std::optional<Bytes>> ReadAsync(const std::string& name) {
  const StoredFile* file = TheStore().Find(name);
  if (file && file->Exists && file->IsPlaced) return Files::ReadAsync(PathOf(name));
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
  store.SetAside(damaged, damaged);
  std::optional<Bytes> original = store.FindOriginal ? store.FindOriginal(damaged) : std::nullopt;
  if (!original || original == data) return {};
  Put(damaged, *original);
  return original;
}

void SetOriginals(Original find) { TheStore().FindOriginal = std::move(find); }
}  // namespace RecordStore
