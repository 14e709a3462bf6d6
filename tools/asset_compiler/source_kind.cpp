#include "tools/asset_compiler/source_kind.h"

#include <algorithm>

#include "data/crypto.h"
#include "tools/asset_compiler/compiler.h"

SourceKind::SourceKind(SourceKindInfo info, const char* home) {
  info.Home = home;
  All().push_back(std::move(info));
}
std::vector<SourceKindInfo>& SourceKind::All() {
  static std::vector<SourceKindInfo> kinds;
  return kinds;
}

const SourceFile* SourceAt(const SourceFiles& files, std::string_view path) {
  const auto found = std::ranges::find_if(files, [&](const auto& file) { return file->Path() == path; });
  return found == files.end() ? nullptr : found->get();
}

std::vector<const SourceKindInfo*> SourceKind::Of(std::string_view path) {
  size_t longest = 0;
  for (const SourceKindInfo& kind : All())
    if (path.ends_with(kind.Suffix)) longest = std::max(longest, std::string_view(kind.Suffix).size());
  std::vector<const SourceKindInfo*> found;
  for (const SourceKindInfo& kind : All())
    if (path.ends_with(kind.Suffix) && std::string_view(kind.Suffix).size() == longest) found.push_back(&kind);
  return found;
}

SourceCheck::SourceCheck(Run check) { All().push_back(check); }
std::vector<SourceCheck::Run>& SourceCheck::All() {
  static std::vector<Run> checks;
  return checks;
}

ObjectCheck::ObjectCheck(Run check) { All().push_back(check); }
std::vector<ObjectCheck::Run>& ObjectCheck::All() {
  static std::vector<Run> checks;
  return checks;
}

SourceFeed::SourceFeed(Run feed, Turn turn) { All(turn).push_back(feed); }
std::vector<SourceFeed::Run>& SourceFeed::All(Turn turn) {
  static std::vector<Run> feeds[2];
  return feeds[turn];
}

AssetIdentity SourceFile::Own(const std::string& type, const std::string& part) const {
  const std::string suffix = part.empty() ? "" : '#' + part;
  if (!_id) return {GuidOfPath(_path + suffix), type};
  return {part.empty() ? *_id : GuidOfPath(_id->Digits() + suffix), type};
}

bool SourceFile::HasFile(const std::string& path) const {
  if (!_compiler->_byPath.count(path)) return false;
  _noticed.insert(path);
  return true;
}

std::vector<std::string> SourceFile::FilesIn(const std::string& folder) {
  const std::string start = folder + '/';
  _sources.insert(start);
  std::vector<std::string> paths;
  const auto& all = _compiler->_byPath;
  for (auto at = all.lower_bound(start); at != all.end() && at->first.starts_with(start); ++at)
    paths.push_back(at->first);
  return paths;
}

std::optional<std::string_view> SourceFile::TextOf(const std::string& path) {
  _sources.insert(path);
  const auto known = _compiler->_byPath.find(path);
  return known == _compiler->_byPath.end() ? std::nullopt : std::optional(known->second->Text());
}

std::optional<Node> SourceFile::AuthoredOf(const std::string& path) {
  const Node* whole = _compiler->_extending->Find(path);
  const std::set<std::string>& sources = _compiler->_extending->SourcesOf(path);
  _sources.insert(sources.begin(), sources.end());
  return whole ? std::optional(*whole) : std::nullopt;
}

namespace {
std::string OneSpelling(std::string_view key) {
  const std::optional<Guid> id = Guid::Parse(key);
  return id ? id->Digits() : std::string(key);
}
}  // namespace

std::optional<AssetIdentity> SourceFile::Find(std::string_view key, const Fits& fits) {
  const std::string& name = *_lookups.insert(OneSpelling(key)).first;
  for (const Compiler::Declared& asset : _compiler->Known(name))
    if (fits(*asset.Type)) return asset.Identity;
  return std::nullopt;
}

Handle<Asset> SourceFile::Show(const AssetIdentity& asset) {
  for (const Compiler::Declared& known : _compiler->Known(asset.Id.Digits())) {
    if (known.Identity.Type != asset.Type || !known.Home || !known.Home->_kind->AsAsset) continue;
    _sources.insert(known.Home->Path());
    return known.Home->_kind->AsAsset(*known.Home, known.Part);
  }
  return {};
}

std::vector<AssetIdentity> SourceFile::FindAll(std::string_view key) {
  std::vector<AssetIdentity> all;
  for (const Compiler::Declared& asset : _compiler->Known(*_lookups.insert(OneSpelling(key)).first))
    all.push_back(asset.Identity);
  return all;
}

std::string SourceFile::Describe(std::string_view key) {
  const std::vector<Compiler::Declared> known = _compiler->Known(OneSpelling(key));
  return known.empty() ? "" : "a " + std::string(known[0].Type->Name());
}

void SourceFile::Uses(const TypeInfo& type) { _types.emplace(type.FullName()); }
void SourceFile::UsesMethod(std::string_view name) { _types.insert("*." + std::string(name)); }

void SourceFile::Add(const std::string& type, Bytes data, std::vector<AssetIdentity> held, const std::string& part,
                     bool isRaw) {
  _results.push_back({.Path = KeyOf(part), .Identity = Own(type, part), .Held = std::move(held), .IsRaw = isRaw});
  _contents.push_back(std::move(data));
}

void SourceFile::Mistake(const Node& where, std::string text) {
  if (where.File().empty()) return Mistake(1, std::move(text));  // made by code, from this file
  _mistakes.Add(where, std::move(text));
}

void SourceFile::Mistake(int line, std::string text) { _mistakes.Add(_path, line, std::move(text)); }
