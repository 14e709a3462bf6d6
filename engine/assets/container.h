#pragma once
// Containers: the one format of asset bundles and packs.
//
//   header   34 bytes: "ASSETPK\0", format 1, two version texts, the container's size; numbers big-endian
//   index    its size and a check sum, then what lies inside: see ContainerIndex
//   contents deflated; or as they are, at the start of a page, so that fonts, music and inner bundles are read in place
//
// Offsets count from the container's start, so it works inside another file as well.
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "object/bytes.h"
#include "object/guid.h"

// What a container says in its first bytes, before it is opened.
struct ContainerHeader {
  static constexpr size_t Length = 34;
  bool IsDeprecated = false;  // of the layout before this one: nothing else holds then
  int Format = 0;
  uint64_t Size = 0;  // of the container

  static std::optional<ContainerHeader> Read(ByteView start);  // none: this is no container
};

// A part of a file that is read in place.
struct FileRange {
  std::string Path;
  uint64_t Offset = 0, Size = 0;
};

struct AssetIdentity {
  Guid Id;
  std::string Type;  // full name
  auto operator<=>(const AssetIdentity&) const = default;
};

struct PackedAsset {
  std::string Path;  // "props/mug/mug", "props/mug/mug.glb#Mug"
  AssetIdentity Identity;
  std::vector<AssetIdentity> Held;  // what its fields keep loaded
  bool IsRaw = false;
  uint64_t Offset = 0, StoredSize = 0, Size = 0;
};

struct ContainerIndex {
  std::string Name;   // the bundle's
  std::string Stamp;  // another one whenever the contents differ
  std::vector<PackedAsset> Assets;
  uint32_t Sum = 0;  // of the bytes that it was unpacked from

  Bytes Pack() const;
  static ContainerIndex Unpack(ByteView data);  // throws FormatError
};

// A container in an open file. Any thread may read; a file that is replaced meanwhile stays readable.
class AssetContainer {
 public:
  // Throws an IoError or a FormatError: no such file, another format, cut short, or an index that cannot be right.
  static std::shared_ptr<AssetContainer> Open(const std::string& path, uint64_t offset = 0);
  // One whose index is known: it is not unpacked once more, and stays empty here. Another one is a FormatError.
  static std::shared_ptr<AssetContainer> Open(const std::string& path, uint64_t offset, const ContainerIndex& known);
  ~AssetContainer();

  const std::string& Path() const { return _path; }
  const ContainerIndex& Index() const { return _index; }
  Bytes Read(const PackedAsset& asset) const;
  Bytes ReadStored(const PackedAsset& asset) const { return ReadAt(asset.Offset, asset.StoredSize); }
  FileRange Range(const PackedAsset& asset) const { return {_path, _start + asset.Offset, asset.StoredSize}; }

 private:
  AssetContainer(const std::string& path, uint64_t start, const ContainerIndex* known);
  void ReadIndex(const ContainerIndex* known);
  void CheckPlaces(const ContainerIndex& index) const;
  Bytes ReadAt(uint64_t offset, uint64_t size) const;
  void ReadAt(uint64_t offset, uint8_t* to, uint64_t size) const;

  std::string _path;
  uint64_t _start, _size = 0;
  int _file;
  ContainerIndex _index;
};

namespace ContainerWriter {
Bytes Deflate(ByteView data);
// `contents`: one for each asset, as stored. Replaces the file in one step; fills in the offsets of `index`.
void Write(const std::string& path, ContainerIndex& index, const std::vector<ByteView>& contents);
}  // namespace ContainerWriter
