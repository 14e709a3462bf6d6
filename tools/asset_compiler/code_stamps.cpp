#include "tools/asset_compiler/code_stamps.h"

#include <algorithm>
#include <set>
#include <stdexcept>
#include <vector>

#include "data/files.h"
#include "tools/asset_compiler/compile_cache.h"

namespace {
// What the paths of their sources have in them.
using PathParts = std::vector<std::string_view>;
const PathParts s_packers{"render/packed_",  "/gltf_",       "render/mips",   "/coarse_forms", "/model_compile",
                          "picture_compile", "data/picture", "sound_compile", "video_compile"};
const PathParts s_language{
    "engine/authored/",      "/packed_", "/shader", "asset_compiler/checked_reader", "asset_compiler/source_kind",
    "asset_compiler/compile"};
const PathParts s_rooms{"game/scene/", "game/serialization/", "game/interaction/", "asset_compiler/default_saves"};

bool HasAny(std::string_view path, const PathParts& parts) {
  return std::ranges::any_of(parts, [&](std::string_view part) { return path.find(part) != path.npos; });
}

using Sources = std::map<std::string, std::string, std::less<>>;  // texts by path

// When a source had moved, its changes would no longer count, and old results would stay.
void ExpectAll(const PathParts& parts, const Sources& sources) {
  for (const std::string_view part : parts)
    if (std::ranges::none_of(sources, [&](const auto& source) { return HasAny(source.first, {part}); }))
      throw std::logic_error("code_stamps.cpp: no source has \"" + std::string(part) + "\" in its path");
}

Sources ReadSources(const std::string& project) {
  Sources sources;
  for (const std::string layer : {"engine/", "game/", "tools/"})
    for (const std::string& file : Files::List(project + "/" + layer, true)) {
      const bool isTest = file.ends_with("_test.cpp") || file.ends_with("_bench.cpp");
      if (isTest || !(file.ends_with(".cpp") || file.ends_with(".h") || file.ends_with(".jsonc"))) continue;
      sources[layer + file] = Files::ReadText(project + "/" + layer + file).value_or("");
    }
  return sources;
}

std::string Between(std::string_view text, size_t start, char end) {
  return std::string(text.substr(start, text.find(end, start) - start));
}

// With the headers that it includes, and what stands behind them.
std::string WithIncluded(const Sources& sources, const std::string& text) {
  constexpr std::string_view Include = "#include \"", Header = ".h";
  std::string all = text;
  for (size_t at = text.find(Include); at != text.npos; at = text.find(Include, at + 1)) {
    const std::string name = Between(text, at + Include.size(), '"');
    if (!name.ends_with(Header)) continue;
    const std::string stem = name.substr(0, name.size() - Header.size());
    for (const std::string& path : {"engine/" + stem, stem})
      for (const char* ending : {".h", ".cpp"})
        if (const auto included = sources.find(path + ending); included != sources.end()) all += included->second;
  }
  return all;
}

// TYPE(Lamp, "Vantor.VIX.Lamp") { type.Base<Component>(); ...
struct Description {
  std::string FullName, File;
  std::vector<std::string> Bases;
};
using Descriptions = std::map<std::string, Description>;  // by the name that the code uses, as that of Bases

void AddDescriptions(const std::string& file, std::string_view text, Descriptions& into) {
  constexpr std::string_view Start = "\nTYPE(", Base = "type.Base<";
  for (size_t at = text.find(Start), next = at; at != text.npos; at = next) {
    next = text.find(Start, at + 1);
    const std::string_view block = text.substr(at + Start.size(), next - at - Start.size());
    Description& type = into[Between(block, 0, ',')];
    type.File = file;
    type.FullName = Between(block, std::min(block.find('"'), block.size() - 1) + 1, '"');
    for (size_t base = block.find(Base); base != block.npos; base = block.find(Base, base + 1))
      type.Bases.push_back(Between(block, base + Base.size(), '>'));
  }
}

void CollectFiles(const Descriptions& all, const std::string& type, std::set<std::string>& files) {
  const auto known = all.find(type);
  if (known == all.end()) return;
  files.insert(known->second.File);
  for (const std::string& base : known->second.Bases) CollectFiles(all, base, files);
}

std::string Stamp(const std::string& text) { return StampOfBytes(AsBytes(text)); }
std::string Find(const CodeStamps::ByName& stamps, std::string_view name) {
  const auto found = stamps.find(name);
  return found == stamps.end() ? "" : found->second;
}
}  // namespace

CodeStamps CodeStamps::Of(const std::string& project) {
  const Sources sources = ReadSources(project);
  if (!sources.empty())  // else these are assets alone
    for (const PathParts* parts : {&s_packers, &s_language, &s_rooms}) ExpectAll(*parts, sources);
  std::string packers, language, rooms;
  Descriptions described;
  std::map<std::string, std::string> stamps;  // of sources that describe types, with their headers
  CodeStamps all;
  for (const auto& [path, text] : sources) {
    if (HasAny(path, s_rooms)) rooms += text;
    if (!path.ends_with(".cpp")) continue;
    if (HasAny(path, s_packers)) {
      packers += text;
    } else if (HasAny(path, s_language)) {
      language += text;
    }
    if (path.ends_with("_compile.cpp") || path.starts_with("tools/asset_compiler/"))
      all.Kinds[path] = Stamp(WithIncluded(sources, text));
    const size_t count = described.size();
    AddDescriptions(path, text, described);
    if (described.size() == count) continue;
    const auto header = sources.find(path.substr(0, path.size() - std::string_view("cpp").size()) + "h");
    stamps[path] = Stamp(text + (header == sources.end() ? "" : header->second));
  }
  for (const auto& [name, type] : described) {
    std::set<std::string> files;
    CollectFiles(described, name, files);
    for (const std::string& file : files) {
      all.Types[type.FullName] += stamps[file];
      if (sources.at(file).find("type.Authoring(") != std::string::npos) all.Hooks[type.FullName] += stamps[file];
    }
  }
  all.Packers = Stamp(packers);
  all.Language = Stamp(language);
  all.Rooms = Stamp(rooms);
  return all;
}

std::string CodeStamps::OfKind(std::string_view path) const {
  for (const std::string_view layer : {"engine/", "game/", "tools/"})
    if (const size_t start = path.rfind(layer); start != path.npos)
      if (const std::string stamp = Find(Kinds, path.substr(start)); !stamp.empty()) return stamp;
  return "";
}

std::string CodeStamps::OfType(std::string_view fullName) const { return Find(Types, fullName); }
