#include "game/persistence/records/kept_file.h"

#include <zlib.h>

#include <algorithm>
#include <array>

#include "data/files.h"
#include "object/error.h"

namespace {
constexpr std::array<uint8_t, 4> SealMark = {0xC1, 'S', 'U', 'M'};  // no record contains the first of them
constexpr size_t SealSize = SealMark.size() + 4;

std::array<uint8_t, 4> SumOf(ByteView data) {
  const uLong sum = crc32_z(0, data.data(), data.size());
  return {uint8_t(sum), uint8_t(sum >> 8), uint8_t(sum >> 16), uint8_t(sum >> 24)};
}

// A part of the disk that cannot be read is damage, too.
std::optional<Bytes> ReadWhatThereIs(const std::string& path) {
  try {
    return Files::Read(path);
  } catch (const IoError&) {
    return Bytes();
  }
}
// A file without a checksum has lost it to damage, or a former version has written it, perhaps over a newer one's.
bool IsWhatIsLeftOf(const Bytes& whole, const Bytes& rest) {
  return rest.size() == whole.size() ||
         (rest.size() < whole.size() && std::equal(rest.begin(), rest.end(), whole.begin()));
}
}  // namespace

Bytes KeptFile::Seal(Bytes data) {
  const std::array<uint8_t, 4> sum = SumOf(data);
  data.insert(data.end(), SealMark.begin(), SealMark.end());
  data.insert(data.end(), sum.begin(), sum.end());
  return data;
}

KeptFile::Soundness KeptFile::Open(Bytes& sealed) {
  if (sealed.size() < SealSize) return Soundness::Unsealed;
  const size_t size = sealed.size() - SealSize;
  const auto mark = sealed.begin() + ptrdiff_t(size), sum = mark + SealMark.size();
  if (!std::equal(SealMark.begin(), SealMark.end(), mark)) return Soundness::Unsealed;
  const bool isSound = std::ranges::equal(SumOf(ByteView(sealed).first(size)), std::span(sum, sealed.end()));
  sealed.resize(size);
  return isSound ? Soundness::Sound : Soundness::Damaged;
}

KeptFile::Found KeptFile::Read() const {
  std::optional<Bytes> data = ReadWhatThereIs(Path);
  const std::optional<Bytes> raw = data;
  const Soundness state = data ? Open(*data) : Soundness::Damaged;
  if (state == Soundness::Sound) return {std::move(data), {}};
  std::optional<Bytes> copy = ReadWhatThereIs(CopyPath);
  const bool isDamaged = state == Soundness::Damaged || (copy && IsWhatIsLeftOf(*copy, *raw));
  if (isDamaged && copy && Open(*copy) == Soundness::Sound) return {std::move(copy), raw.value_or(Bytes())};
  if (state == Soundness::Unsealed) return {std::move(data), {}};
  return {{}, raw};
}

std::optional<Bytes> KeptFile::ReadCopy() const {
  std::optional<Bytes> copy = ReadWhatThereIs(CopyPath);
  return copy && Open(*copy) == Soundness::Sound ? copy : std::nullopt;
}
