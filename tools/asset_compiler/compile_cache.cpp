#include "tools/asset_compiler/compile_cache.h"

#include <algorithm>

#include "data/crypto.h"
#include "data/files.h"
#include "object/error.h"

namespace {
// The first asset of an entry is the list of its inputs.
CompiledFile Describe(const std::string& source, const std::string& path, const ContainerIndex& index) {
  return {source, path, {index.Assets.begin() + 1, index.Assets.end()}, index.Stamp};
}

std::string Identify(const AssetIdentity& identity) { return identity.Id.Digits() + identity.Type + ' '; }

bool IsPacker(std::string_view path) {
  for (const char* name : {"render/packed_", "render/gltf_", "render/mips", "render/model_compile", "picture_compile",
                           "data/picture", "sound_compile", "video_compile"})
    if (path.find(name) != path.npos) return true;
  return false;
}

bool IsCheck(std::string_view path, std::string_view text) {
  return path.ends_with("_compile.cpp") || path.starts_with("engine/authored/") ||
         path.starts_with("tools/asset_compiler/") || path.find("/packed_") != path.npos ||
         path.find("/shader") != path.npos || text.find("type.Authoring(") != text.npos;
}
}  // namespace

std::string StampOfBytes(ByteView data) { return ToHex(Hash(Digest::Md5, data)); }

std::optional<CompiledFile> CompileCache::Find(const std::string& source, const std::string& name,
                                               const std::function<bool(const Node& inputs)>& isCurrent) const {
  const std::string path = _folder + "/" + StampOfBytes(AsBytes(source + ' ' + name));
  if (!Files::Exists(path)) return {};
  try {
    const auto entry = AssetContainer::Open(path);
    const ContainerIndex& index = entry->Index();
    if (index.Assets.empty() || !isCurrent(Node::Unpack(entry->Read(index.Assets[0])))) return {};
    return Describe(source, path, index);
  } catch (const Error&) {
    return {};  // cut short, or of an older format: it is written anew
  }
}

CompiledFile CompileCache::Store(const std::string& source, const std::string& name, const Node& inputs,
                                 std::vector<PackedAsset> assets, std::vector<Bytes> contents) const {
  std::string stamps;
  for (size_t i = 0; i < assets.size(); ++i) {
    stamps +=
        assets[i].Path + Identify(assets[i].Identity) + (assets[i].IsRaw ? "raw" : "") + StampOfBytes(contents[i]);
    for (const AssetIdentity& held : assets[i].Held) stamps += Identify(held);
  }
  ContainerIndex index{.Stamp = StampOfBytes(AsBytes(stamps)), .Assets = std::move(assets)};
  index.Assets.insert(index.Assets.begin(), {.Path = "inputs"});
  contents.insert(contents.begin(), inputs.Pack());
  for (size_t i = 0; i < contents.size(); ++i) {
    index.Assets[i].Size = contents[i].size();
    if (!index.Assets[i].IsRaw) contents[i] = ContainerWriter::Deflate(contents[i]);
  }
  const std::string path = _folder + "/" + StampOfBytes(AsBytes(source + ' ' + name));
  ContainerWriter::Write(path, index, {contents.begin(), contents.end()});
  return Describe(source, path, index);
}

CodeStamps CodeStamps::Of(const std::string& project) {
  std::string packers, checks;
  for (const std::string layer : {"engine/", "game/", "tools/"})
    for (const std::string& file : Files::List(project + "/" + layer, true)) {
      if (!file.ends_with(".cpp") || file.ends_with("_test.cpp") || file.ends_with("_bench.cpp")) continue;
      const std::string path = layer + file, text = Files::ReadText(project + "/" + path).value_or("");
      if (IsPacker(path)) {
        packers += text;
      } else if (IsCheck(path, text)) {
        checks += text;
      }
    }
  return {StampOfBytes(AsBytes(packers)), StampOfBytes(AsBytes(checks))};
}
