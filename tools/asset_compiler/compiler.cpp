#include "tools/asset_compiler/compiler.h"

#include <algorithm>
#include <atomic>
#include <cstring>
#include <sstream>
#include <thread>

#include "assets/catalogue.h"
#include "assets/data_asset.h"
#include "authored/node_text.h"
#include "data/crypto.h"
#include "data/files.h"
#include "data/text.h"
#include "loop/tasks.h"
#include "tools/asset_compiler/progress.h"
#include "tools/asset_compiler/source_export.h"

namespace {
constexpr std::string_view SettingsSuffix = ".import.json";
constexpr const char* ReleasedIds = "released_ids.txt";

template <class F>
void InParallel(size_t count, F&& run) {
  std::atomic<size_t> next = 0;
  std::vector<std::jthread> threads;
  for (size_t i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
    threads.emplace_back([&] {
      for (size_t mine = next++; mine < count; mine = next++) run(mine);
    });
}

struct ReleasedId {
  std::string Id, Path;
  int Line;
};

// Each line: a GUID, a blank, the path that it had.
std::vector<ReleasedId> ReadReleasedIds(const std::string& folder) {
  std::istringstream lines(Files::ReadText(folder + "/" + ReleasedIds).value_or(""));
  std::vector<ReleasedId> released;
  int number = 1;
  for (std::string line; std::getline(lines, line); ++number) {
    const size_t blank = line.find(' ');
    if (!line.empty()) released.push_back({line.substr(0, blank), line.substr(blank + 1), number});
  }
  return released;
}

// Props, pictures to paint with, pieces of outfits. A model is saved by the template that extends it.
bool MayBeSaved(std::string_view path) {
  return path.ends_with(".template.json") || path.ends_with(".asset.json") || path.ends_with(".png") ||
         path.ends_with(".jpg");
}

// Tells apart the kinds that share a file.
std::string EntryName(const std::vector<DeclaredAsset>& declared) { return declared[0].Type; }
}  // namespace

Compiler::Compiler(std::string sources, std::string cache, CodeStamps code, std::string generated, bool isAllGenerated)
    : _folder(std::move(sources)),
      _generated(std::move(generated)),
      _isAllGenerated(isAllGenerated),
      _cache(std::move(cache)),
      _code(std::move(code)) {
  StampTypes();
  _extending = std::make_unique<Extending>([this](std::string_view path) { return LoadText(path); }, _mistakes);
}
Compiler::~Compiler() = default;

// A type's description, whether its short name means it alone, and the code of its authoring hooks.
void Compiler::StampTypes() {
  const std::map<std::string, std::string> descriptions = TypeStamps();
  std::map<std::string_view, int> bearers;
  for (const TypeInfo* type : Types::All()) ++bearers[type->Name()];
  for (const TypeInfo* type : Types::All()) {
    for (const MethodInfo& method : type->Methods()) _typeStamps["*." + method.Name] = "known";
    const auto description = descriptions.find(std::string(type->FullName()));
    if (description == descriptions.end()) continue;
    const auto hooks = _code.Hooks.find(description->first);
    const std::string stamp = description->second + (bearers[type->Name()] == 1 ? "" : "!") +
                              (hooks == _code.Hooks.end() ? "" : hooks->second);
    _typeStamps[description->first] = StampOfBytes(AsBytes(stamp));
  }
}

std::vector<CompiledFile> Compiler::Run() {
  AddSources(ListSources());
  for (const SourceFeed::Turn turn : {SourceFeed::First, SourceFeed::Second}) AddSources(FedSources(turn));
  AddSources(GeneratedSources());
  CheckSpellings();
  for (const auto& file : _files) Declare(*file);
  CheckReleasedIds();

  std::vector<std::optional<CompiledFile>> results(_files.size());
  InParallel(_files.size(), [&](size_t i) { results[i] = FindCached(*_files[i]); });
  std::vector<size_t> forWorkers, forHere;
  std::set<std::string_view> compiledPaths;
  for (size_t i = 0; i < _files.size(); ++i) {
    if (results[i] || _files[i]->_declared.empty()) continue;
    (_files[i]->_kind->OnWorkers ? forWorkers : forHere).push_back(i);
    compiledPaths.insert(_files[i]->_path);
  }
  _compiledCount = int(compiledPaths.size());

  Progress progress("Pictures, models and sounds", forWorkers.size() + forHere.size());
  const auto store = [&](size_t i) {
    progress.Step();
    try {
      results[i] = Store(*_files[i]);
    } catch (const std::exception& error) {
      _files[i]->Mistake(1, error.what());
    }
  };
  std::jthread others([&] {
    InParallel(forWorkers.size(), [&](size_t i) {
      if (Compile(*_files[forWorkers[i]])) store(forWorkers[i]);
    });
  });
  std::vector<Request<>> storing;
  for (const size_t i : forHere)
    if (Compile(*_files[i])) storing.push_back(RunInBackground([&store, i] { store(i); }));
  for (const Request<>& one : storing) one.Wait();
  others.join();

  std::vector<CompiledFile> compiled;
  for (size_t i = 0; i < _files.size(); ++i) {
    _mistakes.Add(_files[i]->_mistakes);
    if (!results[i]) continue;
    _files[i]->_stamp = results[i]->Stamp;
    compiled.push_back(std::move(*results[i]));
  }
  for (const SourceCheck::Run check : SourceCheck::All()) check(_files, _mistakes);
  // The order of kinds depends on how the program was linked; that of the results must not.
  std::sort(compiled.begin(), compiled.end(), [](const CompiledFile& a, const CompiledFile& b) {
    return std::tie(a.Source, a.Assets[0].Path) < std::tie(b.Source, b.Assets[0].Path);
  });
  return compiled;
}

std::vector<Compiler::Source> Compiler::ListSources() {
  const std::vector<std::string> listed = Files::List(_folder, true);
  const std::set<std::string> paths(listed.begin(), listed.end());
  std::vector<Source> sources;
  for (const std::string& path : paths) {
    if (path.ends_with(SettingsSuffix)) {
      const std::string owner = path.substr(0, path.size() - SettingsSuffix.size());
      if (!paths.count(owner)) _mistakes.Add(path, 1, "there is no " + owner + " for these settings");
    } else if (path.starts_with(GeneratedPrefix)) {
      _mistakes.Add(path, 1, "this folder's name is kept for what the build makes");
    } else if (!path.ends_with("README.md") && path != ReleasedIds) {
      sources.push_back({.Path = path, .File = _folder + "/" + path});
      const std::string settings = path + std::string(SettingsSuffix);
      if (paths.count(settings)) sources.back().Settings = Files::Read(_folder + "/" + settings);
    }
  }
  return sources;
}

std::vector<Compiler::Source> Compiler::FedSources(SourceFeed::Turn turn) const {
  std::vector<Source> sources;
  for (const SourceFeed::Run feed : SourceFeed::All(turn))
    for (FedFile& fed : feed(_files))
      sources.push_back({std::move(fed.Path), std::move(fed.File), {fed.Text.begin(), fed.Text.end()}});
  return sources;
}

std::vector<Compiler::Source> Compiler::GeneratedSources() const {
  std::vector<Source> sources;
  for (const std::string& path : Files::List(_generated, true))
    if (path.ends_with(".tar")) sources.push_back({std::string(GeneratedPrefix) + path, _generated + "/" + path});
  return sources;
}

void Compiler::LeaveTextsForPeople() const {
  for (const SourceExport::Run leave : SourceExport::All()) leave(_files, _generated);
}

void Compiler::AddSources(std::vector<Source> sources) {
  InParallel(sources.size(), [&](size_t i) {
    Source& source = sources[i];
    try {
      if (!source.File.empty()) source.Data = Files::Read(source.File).value();
      source.Hash = StampOfBytes(source.Data) + (source.Settings ? StampOfBytes(*source.Settings) : "");
    } catch (const std::exception&) {  // without a hash it is told below
    }
  });
  for (Source& source : sources) {
    if (source.Hash.empty()) _mistakes.Add(source.Path, 1, "it cannot be read");
    if (_byPath.count(source.Path)) _mistakes.Add(source.Path, 1, "the build makes a file of this name itself");
    std::optional<Node> settings;
    if (source.Settings)
      settings = ParseAuthored(AsText(*source.Settings), source.Path + std::string(SettingsSuffix), _mistakes);
    const auto data = std::make_shared<const Bytes>(std::move(source.Data));
    for (const SourceKindInfo* kind : SourceKind::Of(source.Path)) {
      SourceFile& file = *_files.emplace_back(std::make_unique<SourceFile>());
      file._path = source.Path;
      file._key = source.Path.substr(0, source.Path.size() - (kind->HasFullPath ? 0 : std::strlen(kind->Suffix)));
      file._hash = source.Hash;
      file._data = data;
      if (settings) file._settings = *settings;
      file._kind = kind;
      file._compiler = this;
      // Of several kinds with one ending, the one that says what `extends` finds answers for the file.
      SourceFile*& answering = _byPath[file._path];
      if (!answering || kind->AsObject) answering = &file;
    }
  }
}

void Compiler::CheckSpellings() {
  std::map<std::string, std::string> spellings;
  for (const auto& [path, file] : _byPath)
    if (const auto [known, isNew] = spellings.try_emplace(Upper(path), path); !isNew)
      _mistakes.Add(path, 1, "differs from " + known->second + " only in the case of letters");
}

void Compiler::Declare(SourceFile& file) {
  std::optional<Node> text;
  if (file._kind->StatesId && file.Text().find("\"id\"") != std::string_view::npos) {
    Mistakes unread;  // they are told when the file is compiled
    text = ParseAuthored(file.Text(), file._path, unread);
  }
  const Node* id = (text ? *text : file._settings).Find("id");
  if (id) {
    file._id = Guid::Parse(id->Text());
    if (!file._id || !*file._id) _mistakes.Add(*id, "id: expected a GUID, got " + id->Shown());
  }
  try {
    for (const char* type : file._kind->Types) file._declared.push_back({type, ""});
    if (file._kind->Declare) file._declared = file._kind->Declare(file);
  } catch (const std::exception& error) {
    file.Mistake(1, error.what());
  }
  for (const std::string& path : file._noticed) file._hash += ' ' + path;
  for (const DeclaredAsset& asset : file._declared) {
    const Declared declared{file.Own(asset.Type, asset.Part), Types::Find(asset.Type), &file, asset.Part};
    if (!declared.Type) throw TypeLoadError("There is no type " + asset.Type + " for " + file._path);
    Enter(file.KeyOf(asset.Part), declared, 1);
    Enter(declared.Identity.Id.Digits(), declared, text && id ? id->Line() : 1);
  }
}

void Compiler::Enter(const std::string& key, const Declared& asset, int line) {
  std::vector<Declared>& known = _byKey[key];
  for (const Declared& other : known)
    if (other.Type == asset.Type)
      _mistakes.Add(asset.Home->_path, line,
                    other.Home->_path + " is already the " + std::string(asset.Type->Name()) + " " + key);
  known.push_back(asset);
}

void Compiler::CheckReleasedIds() {
  for (const auto& [id, path, line] : ReadReleasedIds(_folder))
    if (!_byKey.count(id))
      _mistakes.Add(ReleasedIds, line, path + " is gone, but saves may name it; moved? give it its old id " + id);
}

void Compiler::WriteReleasedIds(const std::vector<std::string>& folders) const {
  std::map<std::string, std::string> paths;  // by id
  for (const ReleasedId& released : ReadReleasedIds(_folder)) paths[released.Id] = released.Path;
  for (const auto& file : _files) {
    const auto holds = [&](const std::string& folder) { return file->_path.starts_with(folder + '/'); };
    if (MayBeSaved(file->_path) && std::any_of(folders.begin(), folders.end(), holds))
      paths[file->Own({}).Id.Digits()] = file->_key;
  }
  std::set<std::pair<std::string, std::string>> byPath;
  for (const auto& [id, path] : paths) byPath.emplace(path, id);
  std::string text;
  for (const auto& [path, id] : byPath) text += id + ' ' + path + '\n';
  Files::WriteText(_folder + "/" + ReleasedIds, text);
}

std::optional<Node> Compiler::LoadText(std::string_view path) {
  const auto known = _byPath.find(path);
  if (known == _byPath.end()) return std::nullopt;
  SourceFile& file = *known->second;
  try {
    return file._kind->AsObject ? file._kind->AsObject(file) : ParseAuthored(file.Text(), path, _mistakes);
  } catch (const std::exception& error) {
    _mistakes.Add(path, 1, error.what());
    return std::nullopt;
  }
}

std::vector<Compiler::Declared> Compiler::Known(const std::string& key) const {
  const auto known = _byKey.find(key);
  if (known != _byKey.end()) return known->second;
  if (_isAllGenerated || !key.starts_with(GeneratedPrefix)) return {};
  _hasOpenReferences = true;  // as it will be declared, so that both passes give the same
  const TypeInfo& type = Types::Of(typeid(DataAsset));
  return {{{GuidOfPath(key), std::string(type.FullName())}, &type}};
}

std::string Compiler::StampOfReach(const std::string& path) const {
  std::set<const SourceFile*> reached{_byPath.at(path)};
  std::map<std::string, std::string> stamps;  // in an order of their own
  for (std::vector<const SourceFile*> open{_byPath.at(path)}; !open.empty();) {
    const SourceFile& file = *open.back();
    open.pop_back();
    if (file._kind->OnWorkers || file._kind->IsMedia) continue;
    stamps[file._path + ' ' + EntryName(file._declared)] = file._stamp;
    for (const std::string& type : file._types) stamps[type] = StampOfType(type) + _code.OfType(type);
    for (const std::string& key : file._lookups)
      for (const Declared& asset : Known(key))
        if (asset.Home && reached.insert(asset.Home).second) open.push_back(asset.Home);
  }
  std::string all = _code.Rooms;
  for (const auto& [name, stamp] : stamps) all += name + ' ' + stamp + '\n';
  return StampOfBytes(AsBytes(all));
}

std::string Compiler::StampOfKey(const std::string& key) const {
  std::string stamp;
  for (const Declared& asset : Known(key)) stamp += asset.Identity.Id.Digits() + asset.Identity.Type + ' ';
  return stamp;
}

// Empty for a file that is not there. A folder ends with "/": the names of its files.
std::string Compiler::StampOfFile(const std::string& path) const {
  auto at = _byPath.lower_bound(path);
  if (!path.ends_with('/')) return at != _byPath.end() && at->first == path ? at->second->_hash : "";
  std::string names;
  for (; at != _byPath.end() && at->first.starts_with(path); ++at) names += at->first + '\n';
  return StampOfBytes(AsBytes(names));
}

std::string Compiler::StampOfType(const std::string& name) const {
  const auto known = _typeStamps.find(name);
  return known == _typeStamps.end() ? "" : known->second;
}

Node Compiler::InputsOf(const SourceFile& file) const {
  Node::Map sources, lookups, types;
  for (const std::string& path : file._sources) sources.push_back({path, StampOfFile(path)});
  for (const std::string& key : file._lookups) lookups.push_back({key, StampOfKey(key)});
  for (const std::string& type : file._types) types.push_back({type, StampOfType(type)});
  const bool isMedia = file._kind->OnWorkers || file._kind->IsMedia;
  const std::string code = isMedia ? "" : _code.Language + _code.OfKind(file._kind->Home);
  return Node::List{std::move(sources), std::move(lookups), std::move(types), file._hash, _code.Packers, code};
}

std::optional<CompiledFile> Compiler::FindCached(SourceFile& file) const {
  if (file._declared.empty()) return {};
  return _cache.Find(file._path, EntryName(file._declared), [&](const Node& stored) {
    if (stored.Items().size() < 3) return false;
    std::set<std::string>* const used[] = {&file._sources, &file._lookups, &file._types};
    for (size_t i = 0; i < 3; ++i)
      for (const Node::Entry& one : stored.Items()[i].Entries()) used[i]->insert(one.Key);
    if (InputsOf(file) == stored) return true;
    for (std::set<std::string>* names : used) names->clear();
    return false;
  });
}

bool Compiler::Compile(SourceFile& file) const {
  try {
    file._kind->Compile(file);
  } catch (const std::exception& error) {
    file.Mistake(1, error.what());
  }
  if (!file._mistakes.IsEmpty() || file._results.empty()) return false;
  // What is wrong with a text is told once, by whichever file reads it first. None of them may be kept.
  const auto isAtFault = [&](const std::string& path) { return _mistakes.Concern(path); };
  return file._kind->OnWorkers || std::none_of(file._sources.begin(), file._sources.end(), isAtFault);
}

CompiledFile Compiler::Store(SourceFile& file) const {
  return _cache.Store(file._path, EntryName(file._declared), InputsOf(file), std::move(file._results),
                      std::move(file._contents));
}
