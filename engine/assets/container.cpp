#include "assets/container.h"

#include <fcntl.h>
#include <libdeflate.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include <cerrno>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>

#include "authored/node.h"
#include "object/error.h"

namespace {
// Behind the header stand the size of the index, and the CRC-32 of all up to here and the index.
constexpr uint64_t FormatAt = 8, SizeAt = 26, HeaderSize = ContainerHeader::Length, SumAt = HeaderSize + 8,
                   PrefixSize = SumAt + 4;
constexpr uint64_t PageSize = 4096, LongestTypeName = 256;
constexpr uint64_t BestDeflation = 1100;  // nothing shrinks to less than about a thousandth
constexpr char Signature[8] = "ASSETPK";
constexpr std::string_view DeprecatedSignature = "ASSETRAW";
constexpr int Format = 1;
constexpr char Versions[] = "1.0.0\0vantor.1";  // of the player, 6 characters; of the engine, 8
static_assert(sizeof Versions == 15);

void PutBigEndian(Bytes& out, uint64_t number, int bytes) {
  for (int i = bytes - 1; i >= 0; --i) out.push_back(uint8_t(number >> 8 * i));
}
uint64_t BigEndian(const uint8_t* from, int bytes) {
  uint64_t number = 0;
  for (int i = 0; i < bytes; ++i) number = number << 8 | from[i];
  return number;
}

uint32_t SumOf(ByteView index) { return uint32_t(crc32_z(0, index.data(), index.size())); }

uint64_t SumOf(ByteView prefix, ByteView index) {
  return crc32_z(crc32_z(0, prefix.data(), SumAt), index.data(), index.size());
}

std::string BytesOf(const Guid& id) { return std::string(id.Bytes().begin(), id.Bytes().end()); }

// The lists that an index is packed into, element by element.
class IndexReader {
 public:
  IndexReader(const Node& list, size_t count) : _items(list.Items()) {
    if (_items.size() != count) throw FormatError("The index of a container is damaged");
  }
  const Node& Next() { return _items[_next++]; }
  std::string Text() {
    const std::string* text = Next().As<std::string>();
    return text ? *text : Fail<std::string>();
  }
  uint64_t Number() {
    const int64_t* number = Next().As<int64_t>();
    return number && *number >= 0 ? uint64_t(*number) : Fail<uint64_t>();
  }
  Guid Id() {
    const std::string text = Text();
    std::array<uint8_t, 16> bytes{};
    if (text.size() != bytes.size()) Fail<int>();
    std::copy(text.begin(), text.end(), bytes.begin());
    return Guid(bytes);
  }

 private:
  template <class T>
  [[noreturn]] static T Fail() {
    throw FormatError("The index of a container is damaged");
  }
  const Node::List& _items;
  size_t _next = 0;
};
}  // namespace

std::optional<ContainerHeader> ContainerHeader::Read(ByteView start) {
  if (AsText(start).starts_with(DeprecatedSignature)) return ContainerHeader{.IsDeprecated = true};
  if (start.size() < Length || std::memcmp(start.data(), Signature, sizeof Signature) != 0) return {};
  return ContainerHeader{.Format = int(BigEndian(&start[FormatAt], 4)), .Size = BigEndian(&start[SizeAt], 8)};
}

// Identities stand once in a table, and are named by their place in it.
Bytes ContainerIndex::Pack() const {
  Node::List identities, assets;
  std::map<AssetIdentity, int64_t> places;
  std::map<std::string, int64_t> typePlaces;
  Node::List types;
  const auto place = [&](const AssetIdentity& identity) {
    const auto [known, isNew] = places.try_emplace(identity, int64_t(places.size()));
    if (isNew) {
      const auto [type, isNewType] = typePlaces.try_emplace(identity.Type, int64_t(typePlaces.size()));
      if (isNewType) types.emplace_back(identity.Type);
      identities.push_back(Node::List{BytesOf(identity.Id), type->second});
    }
    return known->second;
  };
  for (const PackedAsset& asset : Assets) {
    Node::List held;
    for (const AssetIdentity& identity : asset.Held) held.emplace_back(place(identity));
    assets.push_back(Node::List{asset.Path, place(asset.Identity), std::move(held), asset.IsRaw, int64_t(asset.Offset),
                                int64_t(asset.StoredSize), int64_t(asset.Size)});
  }
  return Node(Node::List{Name, Stamp, std::move(types), std::move(identities), std::move(assets)}).Pack();
}

ContainerIndex ContainerIndex::Unpack(ByteView data) {
  const Node packed = Node::Unpack(data);
  IndexReader top(packed, 5);
  ContainerIndex index;
  index.Sum = SumOf(data);
  index.Name = top.Text();
  index.Stamp = top.Text();
  const Node::List& types = top.Next().Items();
  std::vector<AssetIdentity> identities;
  const Node::List& packedIdentities = top.Next().Items();
  identities.reserve(packedIdentities.size());
  for (const Node& packedIdentity : packedIdentities) {
    IndexReader reader(packedIdentity, 2);
    const Guid id = reader.Id();
    const uint64_t type = reader.Number();
    if (type >= types.size() || types[type].Text().size() > LongestTypeName)
      throw FormatError("The index of a container names an unknown type");
    identities.push_back({id, std::string(types[type].Text())});
  }
  const auto identity = [&](uint64_t place) -> const AssetIdentity& {
    if (place >= identities.size()) throw FormatError("The index of a container names an unknown asset");
    return identities[place];
  };
  const Node::List& packedAssets = top.Next().Items();
  index.Assets.reserve(packedAssets.size());
  for (const Node& packedAsset : packedAssets) {
    IndexReader reader(packedAsset, 7);
    PackedAsset& asset = index.Assets.emplace_back();
    asset.Path = reader.Text();
    asset.Identity = identity(reader.Number());
    const Node::List& packedHeld = reader.Next().Items();
    asset.Held.reserve(packedHeld.size());
    for (const Node& held : packedHeld) {
      const int64_t* place = held.As<int64_t>();
      asset.Held.push_back(identity(place ? uint64_t(*place) : identities.size()));
    }
    const bool* isRaw = reader.Next().As<bool>();
    asset.IsRaw = isRaw && *isRaw;
    asset.Offset = reader.Number();
    asset.StoredSize = reader.Number();
    asset.Size = reader.Number();
  }
  return index;
}

std::shared_ptr<AssetContainer> AssetContainer::Open(const std::string& path, uint64_t offset) {
  return std::shared_ptr<AssetContainer>(new AssetContainer(path, offset, nullptr));
}

std::shared_ptr<AssetContainer> AssetContainer::Open(const std::string& path, uint64_t offset,
                                                     const ContainerIndex& known) {
  return std::shared_ptr<AssetContainer>(new AssetContainer(path, offset, &known));
}

AssetContainer::AssetContainer(const std::string& path, uint64_t start, const ContainerIndex* known)
    : _path(path), _start(start), _file(open(path.c_str(), O_RDONLY | O_CLOEXEC)) {
  if (_file < 0) throw FileNotFoundError("Opening " + path + " failed: " + std::strerror(errno));
  try {
    ReadIndex(known);
  } catch (...) {
    close(_file);
    throw;
  }
}

void AssetContainer::ReadIndex(const ContainerIndex* known) {
  struct stat about;
  if (fstat(_file, &about) || !S_ISREG(about.st_mode) || uint64_t(about.st_size) < _start)
    throw FormatError(_path + " is no container");
  const uint64_t there = _size = uint64_t(about.st_size) - _start;
  const Bytes prefix = ReadAt(0, std::min(PrefixSize, there));
  const std::optional<ContainerHeader> header = ContainerHeader::Read(prefix);
  if (header && header->IsDeprecated)
    throw FormatError("The bundle uses the deprecated raw layout and must be rebuilt in the current one (" + _path +
                      ")");
  if (prefix.size() < PrefixSize || !header || header->Format != Format)
    throw FormatError(_path + " is no container of this format");
  _size = header->Size;
  // Alone it is the whole file; inside a pack more may follow.
  if (_size > there || (_start == 0 && _size != there)) throw FormatError(_path + " has not the size that it states");

  const Bytes index = ReadAt(PrefixSize, BigEndian(&prefix[HeaderSize], 8));
  if (SumOf(prefix, index) != BigEndian(&prefix[SumAt], 4)) throw FormatError("The index of " + _path + " is damaged");
  if (known && known->Sum == SumOf(index)) return CheckPlaces(*known);
  ContainerIndex own = ContainerIndex::Unpack(index);
  CheckPlaces(own);
  if (known && own.Stamp != known->Stamp) throw FormatError(_path + " is not the one of the catalogue");
  if (!known) _index = std::move(own);
}

void AssetContainer::CheckPlaces(const ContainerIndex& index) const {
  for (const PackedAsset& asset : index.Assets) {
    const bool isInside = asset.Offset <= _size && asset.StoredSize <= _size - asset.Offset;
    const bool fits = asset.IsRaw ? asset.Size == asset.StoredSize : asset.Size / BestDeflation <= asset.StoredSize;
    if (!isInside || !fits) throw FormatError(_path + ": the place of " + asset.Path + " cannot be right");
  }
}

AssetContainer::~AssetContainer() { close(_file); }

Bytes AssetContainer::ReadAt(uint64_t offset, uint64_t size) const {
  if (offset > _size || size > _size - offset) throw FormatError(_path + " ends too early");
  Bytes data(size);
  ReadAt(offset, data.data(), size);
  return data;
}

void AssetContainer::ReadAt(uint64_t offset, uint8_t* to, uint64_t size) const {
  if (offset > _size || size > _size - offset) throw FormatError(_path + " ends too early");
  for (size_t done = 0; done < size;) {
    const ssize_t count = pread(_file, to + done, size - done, off_t(_start + offset + done));
    if (count < 0 && errno == EINTR) continue;
    if (count < 0) throw IoError("Reading " + _path + " failed: " + std::strerror(errno));
    if (count == 0) throw FormatError(_path + " ends too early");
    done += size_t(count);
  }
}

Bytes AssetContainer::Read(const PackedAsset& asset) const {
  if (asset.IsRaw) return ReadStored(asset);
  const std::unique_ptr<uint8_t[]> stored(new uint8_t[asset.StoredSize]);  // a vector would clear it first
  ReadAt(asset.Offset, stored.get(), asset.StoredSize);
  // In half of zlib's time. One for each thread: they work side by side.
  thread_local const std::unique_ptr<libdeflate_decompressor, void (*)(libdeflate_decompressor*)> s_inflater(
      libdeflate_alloc_decompressor(), &libdeflate_free_decompressor);
  if (!s_inflater) throw std::bad_alloc();
  Bytes data(asset.Size);
  // Without a place for the length that comes of it, it must be exactly this one.
  if (libdeflate_zlib_decompress(s_inflater.get(), stored.get(), asset.StoredSize, data.data(), data.size(), nullptr) !=
      LIBDEFLATE_SUCCESS)
    throw FormatError(_path + ": " + asset.Path + " is damaged");
  return data;
}

namespace ContainerWriter {
Bytes Deflate(ByteView data) {
  uLongf size = compressBound(data.size());
  Bytes stored(size);
  if (compress2(stored.data(), &size, data.data(), data.size(), 5) != Z_OK) throw Error("Deflating failed");
  stored.resize(size);
  return stored;
}

void Write(const std::string& path, ContainerIndex& index, const std::vector<ByteView>& contents) {
  // Offsets are part of the index whose length they follow: it is measured with the largest ones, and padded.
  for (PackedAsset& asset : index.Assets) asset.Offset = INT64_MAX;
  const uint64_t room = PrefixSize + index.Pack().size();
  uint64_t end = room;
  for (size_t i = 0; i < contents.size(); ++i) {
    PackedAsset& asset = index.Assets[i];
    if (asset.IsRaw) end = (end + PageSize - 1) / PageSize * PageSize;
    asset.Offset = end;
    asset.StoredSize = contents[i].size();
    if (asset.IsRaw) asset.Size = asset.StoredSize;
    end += asset.StoredSize;
  }
  const Bytes packed = index.Pack();
  Bytes start(Signature, Signature + sizeof Signature);
  PutBigEndian(start, Format, 4);
  start.insert(start.end(), Versions, Versions + 14);
  PutBigEndian(start, end, 8);
  PutBigEndian(start, packed.size(), 8);
  PutBigEndian(start, SumOf(start, packed), 4);
  start.insert(start.end(), packed.begin(), packed.end());

  const std::string fresh = path + "~" + std::to_string(getpid());  // two builds may write it at once
  std::filesystem::create_directories(std::filesystem::path(path).parent_path());
  std::ofstream file(fresh, std::ios::binary);
  const auto write = [&](ByteView data) {
    file.write(reinterpret_cast<const char*>(data.data()), std::streamsize(data.size()));
  };
  write(start);
  uint64_t at = start.size();
  for (size_t i = 0; i < contents.size(); ++i) {
    write(Bytes(index.Assets[i].Offset - at));
    write(contents[i]);
    at = index.Assets[i].Offset + contents[i].size();
  }
  write(Bytes(end - at));
  file.close();
  if (!file) throw IoError("Writing " + path + " failed");
  std::filesystem::rename(fresh, path);
}
}  // namespace ContainerWriter
