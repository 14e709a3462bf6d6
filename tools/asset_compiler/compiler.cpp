#include "tools/asset_compiler/compiler.h"

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <sstream>
#include <thread>

#include "assets/catalogue.h"
#include "authored/node_text.h"
#include "data/crypto.h"
#include "data/files.h"
#include "object/type_info.h"

namespace fs = std::filesystem;

namespace {
constexpr std::string_view SettingsSuffix = ".import.json";
constexpr const char* ReleasedIds = "released_ids.txt";
constexpr const char* InputsPath = "inputs";  // the first asset of a cached container: what the others depend on

auto& Kinds() {
  static std::vector<SourceKindInfo> kinds;
  return kinds;
}

auto& Checks() {
  static std::vector<SourceCheck::Run> checks;
  return checks;
}

std::vector<const SourceKindInfo*> KindsOf(std::string_view path) {
  size_t longest = 0;
  for (const SourceKindInfo& kind : Kinds())
    if (path.ends_with(kind.Suffix)) longest = std::max(longest, std::string_view(kind.Suffix).size());
  std::vector<const SourceKindInfo*> found;
  for (const SourceKindInfo& kind : Kinds())
    if (path.ends_with(kind.Suffix) && std::string_view(kind.Suffix).size() == longest) found.push_back(&kind);
  return found;
}

std::string HashText(ByteView data) { return ToHex(Hash(Digest::Md5, data)); }

// Files that say something about others, and are no assets themselves.
bool IsNoAsset(const std::string& path) {
  return path.ends_with(SettingsSuffix) || path.ends_with("README.md") || path == ReleasedIds;
}

template <class F>
void InParallel(size_t count, F&& run) {
  std::atomic<size_t> next = 0;
  std::vector<std::thread> threads;
  for (size_t i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
    threads.emplace_back([&] {
      for (size_t mine = next++; mine < count; mine = next++) run(mine);
    });
  for (std::thread& thread : threads) thread.join();
}
}  // namespace

SourceKind::SourceKind(SourceKindInfo info) { Kinds().push_back(std::move(info)); }

SourceCheck::SourceCheck(Run check) { Checks().push_back(check); }

Compiler::Compiler(std::string sources, std::string cache) : _folder(std::move(sources)), _cache(std::move(cache)) {
  std::string types;
  for (const auto& [name, stamp] : TypeStamps()) types += name + ' ' + stamp + '\n';
  _typesStamp = HashText(AsBytes(types));
  _extending = std::make_unique<Extending>([this](std::string_view path) { return LoadText(path); }, _mistakes);
}
Compiler::~Compiler() = default;

std::vector<CompiledFile> Compiler::Run() {
  ReadSources();
  Declare();
  CheckReleasedIds();

  std::vector<std::shared_ptr<AssetContainer>> results(_files.size());
  InParallel(_files.size(), [&](size_t i) { results[i] = FindCached(*_files[i]); });
  std::vector<size_t> forWorkers, forHere;
  for (size_t i = 0; i < _files.size(); ++i)
    if (!results[i]) (_files[i]->_kind->OnWorkers ? forWorkers : forHere).push_back(i);
  _compiledCount = int(forWorkers.size() + forHere.size());

  std::thread others([&] {
    InParallel(forWorkers.size(), [&](size_t i) { results[forWorkers[i]] = Compile(*_files[forWorkers[i]]); });
  });
  for (const size_t i : forHere) results[i] = Compile(*_files[i]);
  others.join();

  std::vector<CompiledFile> compiled;
  for (size_t i = 0; i < _files.size(); ++i) {
    _mistakes.Add(_files[i]->_mistakes);
    if (results[i]) compiled.push_back({_files[i]->_path, results[i]});
  }
  for (const SourceCheck::Run check : Checks()) check(_files, _mistakes);
  return compiled;
}

void Compiler::ReadSources() {
  std::vector<std::string> paths = Files::List(_folder, true);
  std::sort(paths.begin(), paths.end());
  struct Read {
    std::shared_ptr<const Bytes> Data, Settings;
    std::string Hash;
  };
  std::vector<Read> read(paths.size());
  InParallel(paths.size(), [&](size_t i) {
    if (IsNoAsset(paths[i])) return;
    read[i].Data = std::make_shared<Bytes>(Files::Read(_folder + "/" + paths[i]).value_or(Bytes()));
    read[i].Hash = HashText(*read[i].Data);
    if (!std::binary_search(paths.begin(), paths.end(), paths[i] + std::string(SettingsSuffix))) return;
    read[i].Settings =
        std::make_shared<Bytes>(Files::Read(_folder + "/" + paths[i] + std::string(SettingsSuffix)).value_or(Bytes()));
    read[i].Hash += HashText(*read[i].Settings);
  });
  for (size_t i = 0; i < paths.size(); ++i) {
    if (!read[i].Data) continue;
    std::optional<Node> settings;
    if (read[i].Settings)
      settings = ParseAuthored(AsText(*read[i].Settings), paths[i] + std::string(SettingsSuffix), _mistakes);
    for (const SourceKindInfo* kind : KindsOf(paths[i])) {
      SourceFile& file = *_files.emplace_back(std::make_unique<SourceFile>());
      file._path = paths[i];
      file._key =
          kind->HasFullPath ? paths[i] : paths[i].substr(0, paths[i].size() - std::string_view(kind->Suffix).size());
      file._hash = read[i].Hash;
      file._data = read[i].Data;
      if (settings) file._settings = *settings;
      file._kind = kind;
      file._compiler = this;
      // Of several kinds with one ending, the one that says what `extends` finds answers for the file.
      SourceFile*& answering = _byPath[file._path];
      if (!answering || kind->AsObject) answering = &file;
    }
  }
}

void Compiler::Declare() {
  std::map<std::string, std::string> spellings;
  for (const auto& file : _files) {
    std::string lower = file->_path;
    std::transform(lower.begin(), lower.end(), lower.begin(),
                   [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; });
    const auto [known, isNew] = spellings.try_emplace(lower, file->_path);
    if (!isNew && known->second != file->_path)
      _mistakes.Add(file->_path, 1, "differs from " + known->second + " only in the case of letters");

    std::optional<Node> text;
    if (file->_kind->StatesId && file->Text().find("\"id\"") != std::string_view::npos) {
      Mistakes unread;  // they are told when the file is compiled
      text = ParseAuthored(file->Text(), file->_path, unread);
    }
    if (const Node* id = (text ? *text : file->_settings).Find("id")) {
      file->_id = Guid::Parse(id->Text());
      if (!file->_id) _mistakes.Add(*id, "id: expected a GUID, got " + id->Shown());
    }
    if (file->_kind->Declare) {
      file->_declared = file->_kind->Declare(*file);
    } else {
      for (const char* type : file->_kind->Types) file->_declared.push_back({type, ""});
    }
    for (const DeclaredAsset& asset : file->_declared) {
      const AssetIdentity identity = file->Own(asset.Type, asset.Part);
      const TypeInfo* type = Types::Find(asset.Type);
      if (!type) throw TypeLoadError("There is no type " + asset.Type + " for " + file->_path);
      Enter(file->KeyOf(asset.Part), {identity, type, file.get()});
      Enter(identity.Id.Digits(), {identity, type, file.get()});
    }
  }
}

// Each line: a GUID, a blank, the path that it had.
void Compiler::CheckReleasedIds() {
  std::istringstream lines(Files::ReadText(_folder + "/" + ReleasedIds).value_or(""));
  int number = 0;
  for (std::string id, path; lines >> id >> path;) {
    ++number;
    if (!_byKey.count(id))
      _mistakes.Add(ReleasedIds, number, path + " is gone, but saves may name it. Moved? Give it its old id: " + id);
  }
}

void Compiler::WriteReleasedIds() const {
  std::map<std::string, std::string> released;  // path -> id
  std::istringstream lines(Files::ReadText(_folder + "/" + ReleasedIds).value_or(""));
  for (std::string id, path; lines >> id >> path;) released[path] = id;
  for (const auto& file : _files)
    for (const DeclaredAsset& asset : file->_declared)
      if (asset.Type == "Vantor.Engine.Template" && !file->_kind->HasFullPath)
        released[file->_key] = file->Own(asset.Type).Id.Digits();
  std::string text;
  for (const auto& [path, id] : released) text += id + ' ' + path + '\n';
  Files::WriteText(_folder + "/" + ReleasedIds, text);
}

void Compiler::Enter(const std::string& key, const Declared& asset) {
  std::vector<Declared>& known = _byKey[key];
  for (const Declared& other : known)
    if (other.Type == asset.Type)
      _mistakes.Add(asset.Home->_path, 1,
                    other.Home->_path + " is already the " + std::string(asset.Type->Name()) + " " + key);
  known.push_back(asset);
}

std::optional<Node> Compiler::LoadText(std::string_view path) {
  const auto known = _byPath.find(path);
  if (known == _byPath.end()) return std::nullopt;
  SourceFile& file = *known->second;
  return file._kind->AsObject ? file._kind->AsObject(file) : ParseAuthored(file.Text(), path, _mistakes);
}

std::string Compiler::StampOf(const std::string& key) const {
  const auto known = _byKey.find(key);
  std::string stamp;
  if (known != _byKey.end())
    for (const Declared& asset : known->second) stamp += asset.Identity.Id.Digits() + asset.Identity.Type + ' ';
  return stamp;
}

std::string Compiler::CachePath(const SourceFile& file) const {
  const std::string name = file._path + ' ' + (file._declared.empty() ? "" : file._declared[0].Type);
  return _cache + "/" + HashText(AsBytes(name));
}

std::shared_ptr<AssetContainer> Compiler::FindCached(const SourceFile& file) const {
  try {
    const std::string path = CachePath(file);
    if (!fs::exists(path)) return nullptr;
    auto cached = AssetContainer::Open(path);
    const Node inputs = Node::Unpack(cached->Read(cached->Index().Assets.at(0)));
    const Node* types = inputs.Find("types");
    const bool isSame = inputs.Find("hash")->Text() == file._hash &&
                        *inputs.Find("version")->As<int64_t>() == file._kind->Version &&
                        (types->Text().empty() || types->Text() == _typesStamp);
    if (!isSame) return nullptr;
    for (const Node::Entry& source : inputs.Find("sources")->Entries()) {
      const auto known = _byPath.find(source.Key);
      if (known == _byPath.end() || known->second->_hash != source.Value.Text()) return nullptr;
    }
    for (const Node::Entry& lookup : inputs.Find("lookups")->Entries())
      if (StampOf(lookup.Key) != lookup.Value.Text()) return nullptr;
    return cached;
  } catch (const std::exception&) {
    return nullptr;  // cut short, or of an older kind: it is written anew
  }
}

std::shared_ptr<AssetContainer> Compiler::Compile(SourceFile& file) {
  try {
    const size_t before = file._kind->OnWorkers ? 0 : _mistakes.Count();  // of the texts that it is made from
    file._kind->Compile(file);
    const bool isSound = file._mistakes.IsEmpty() && (file._kind->OnWorkers || _mistakes.Count() == before);
    return isSound ? Store(file) : nullptr;
  } catch (const std::exception& error) {
    file.Mistake(1, error.what());
    return nullptr;
  }
}

std::shared_ptr<AssetContainer> Compiler::Store(SourceFile& file) const {
  Node sources = Node::Map(), lookups = Node::Map();
  for (const std::string& path : file._sources)
    if (const auto known = _byPath.find(path); known != _byPath.end()) sources.Set(path, known->second->_hash);
  for (const std::string& key : file._lookups) lookups.Set(key, StampOf(key));
  Node inputs = Node::Map();
  inputs.Set("hash", file._hash);
  inputs.Set("version", int64_t(file._kind->Version));
  inputs.Set("types", file._usesTypes ? _typesStamp : std::string());
  inputs.Set("sources", std::move(sources));
  inputs.Set("lookups", std::move(lookups));
  file._results.insert(file._results.begin(), PackedAsset{.Path = InputsPath});
  file._contents.insert(file._contents.begin(), inputs.Pack());

  ContainerIndex index{.Assets = std::move(file._results)};
  std::vector<ByteView> contents;
  std::string stamps;
  for (size_t i = 0; i < index.Assets.size(); ++i) {
    Bytes& data = file._contents[i];
    if (i > 0) stamps += HashText(data);
    index.Assets[i].Size = data.size();
    if (!index.Assets[i].IsRaw) data = ContainerWriter::Deflate(data);
    contents.emplace_back(data);
  }
  index.Stamp = HashText(AsBytes(stamps));
  const std::string path = CachePath(file);
  ContainerWriter::Write(path, index, contents);
  file._contents.clear();
  return AssetContainer::Open(path);
}

AssetIdentity SourceFile::Own(const std::string& type, const std::string& part) const {
  const std::string suffix = part.empty() ? "" : '#' + part;
  if (!_id) return {Guid::FromPath(_path + suffix), type};
  return {part.empty() ? *_id : Guid::FromPath(_id->Digits() + suffix), type};
}

bool SourceFile::HasFile(const std::string& path) const { return _compiler->_byPath.count(path) > 0; }

std::optional<std::string_view> SourceFile::TextOf(const std::string& path) {
  _sources.insert(path);
  const auto known = _compiler->_byPath.find(path);
  return known == _compiler->_byPath.end() ? std::nullopt : std::optional(known->second->Text());
}

std::optional<Node> SourceFile::AuthoredOf(const std::string& path) {
  _usesTypes = true;
  const Node* whole = _compiler->_extending->Find(path);
  const std::set<std::string>& sources = _compiler->_extending->SourcesOf(path);
  _sources.insert(sources.begin(), sources.end());
  _sources.erase(_path);
  return whole ? std::optional(*whole) : std::nullopt;
}

std::optional<AssetIdentity> SourceFile::Find(std::string_view key, const Fits& fits) {
  const std::optional<Guid> id = Guid::Parse(key);
  const std::string name = id ? id->Digits() : std::string(key);
  _lookups.insert(name);
  const auto known = _compiler->_byKey.find(name);
  if (known != _compiler->_byKey.end())
    for (const Compiler::Declared& asset : known->second)
      if (fits(*asset.Type)) return asset.Identity;
  return std::nullopt;
}

std::string SourceFile::Describe(std::string_view key) {
  const auto known = _compiler->_byKey.find(std::string(key));
  return known == _compiler->_byKey.end() ? "" : "a " + std::string(known->second[0].Type->Name());
}

void SourceFile::Add(const std::string& type, Bytes data, std::vector<AssetIdentity> held, const std::string& part,
                     bool isRaw) {
  _results.push_back({.Path = KeyOf(part), .Identity = Own(type, part), .Held = std::move(held), .IsRaw = isRaw});
  _contents.push_back(std::move(data));
}

void SourceFile::Mistake(const Node& where, std::string text) { _mistakes.Add(where, std::move(text)); }
void SourceFile::Mistake(int line, std::string text) { _mistakes.Add(_path, line, std::move(text)); }
