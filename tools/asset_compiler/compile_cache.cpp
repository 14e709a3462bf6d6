#include "tools/asset_compiler/compile_cache.h"

#include <zlib.h>

#include "data/crypto.h"
#include "data/files.h"
#include "object/error.h"

namespace {
// The first asset of an entry is the list of its inputs. Its name ends in a sum of all the others as they are stored:
// when a machine ends suddenly, a file may have its whole length and half of its contents.
std::string NameOfInputs(const std::vector<Bytes>& stored) {
  uLong sum = 0;
  for (const Bytes& content : stored) sum = crc32_z(sum, content.data(), content.size());
  return "inputs " + std::to_string(sum);
}

bool IsWhole(const AssetContainer& entry) {
  const std::vector<PackedAsset>& assets = entry.Index().Assets;
  std::vector<Bytes> stored;
  for (size_t i = 1; i < assets.size(); ++i) stored.push_back(entry.ReadStored(assets[i]));
  return assets[0].Path == NameOfInputs(stored);
}

CompiledFile Describe(const std::string& source, const std::string& path, const ContainerIndex& index) {
  return {source, path, {index.Assets.begin() + 1, index.Assets.end()}, index.Stamp};
}

std::string Identify(const AssetIdentity& identity) { return identity.Id.Digits() + identity.Type + ' '; }

}  // namespace

std::string StampOfBytes(ByteView data) { return ToHex(Hash(Digest::Md5, data)); }

std::optional<CompiledFile> CompileCache::Find(const std::string& source, const std::string& name,
                                               const std::function<bool(const Node& inputs)>& isCurrent) const {
  const std::string path = _folder + "/" + StampOfBytes(AsBytes(source + ' ' + name));
  if (!Files::Exists(path)) return {};
  try {
    const auto entry = AssetContainer::Open(path);
    const ContainerIndex& index = entry->Index();
    if (index.Assets.empty() || !IsWhole(*entry) || !isCurrent(Node::Unpack(entry->Read(index.Assets[0])))) return {};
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
  for (size_t i = 0; i < contents.size(); ++i) {
    index.Assets[i].Size = contents[i].size();
    if (!index.Assets[i].IsRaw) contents[i] = ContainerWriter::Deflate(contents[i]);
  }
  const Bytes listed = inputs.Pack();
  index.Assets.insert(index.Assets.begin(), {.Path = NameOfInputs(contents), .Size = listed.size()});
  contents.insert(contents.begin(), ContainerWriter::Deflate(listed));
  const std::string path = _folder + "/" + StampOfBytes(AsBytes(source + ' ' + name));
  ContainerWriter::Write(path, index, {contents.begin(), contents.end()});
  return Describe(source, path, index);
}
