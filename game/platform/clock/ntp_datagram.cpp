/*
 * Writes the question and reads the reply of a time server, with numbers in network byte order.
 * Answer checks a reply before it turns the transmit time into a DateTime.
 */
#include "game/platform/clock/ntp_datagram.h"

#include <algorithm>

#include "object/error.h"

namespace {
// In bits 00 100 011: version 4, mode 3, which is Client.
constexpr uint8_t QuestionOfVersion4 = 0x23;
constexpr double From1900To1970 = 2'208'988'800;
}  // namespace

NtpDatagram::NtpDatagram(uint64_t mark) {
  _bytes[0] = QuestionOfVersion4;
  // Highest byte first: the shifts run from 56 down to 0, and Read undoes this.
  for (size_t i = 0; i < 8; ++i) _bytes[Transmit + i] = uint8_t(mark >> (56 - 8 * i));
}

NtpDatagram::NtpDatagram(ByteView received) {
  if (received.size() != Size) throw ArgumentError("bytes");
  std::copy(received.begin(), received.end(), _bytes.begin());
}

uint64_t NtpDatagram::Read(Timestamp place) const {
  uint64_t read = 0;
  for (size_t i = 0; i < 8; ++i) read = read << 8 | _bytes[place + i];
  return read;
}

DateTime NtpDatagram::Time(Timestamp place) const {
  const uint64_t read = Read(place);
  uint64_t seconds = read >> 32;
  // Seconds below 2^31 belong to the next round, so 0 means 2^32 seconds after 1900.
  if (seconds < 1ull << 31) seconds += 1ull << 32;  // the count begins anew in 2036
  // The fraction counts in 1/2^32 seconds: 0x80000000 gives 500.
  const uint64_t milliseconds = (read & 0xFFFF'FFFF) * 1000 >> 32;
  const DateTime whole = DateTime::FromUnix(double(seconds) - From1900To1970);
  return DateTime{whole.Ticks + int64_t(milliseconds) * DateTime::TicksPerSecond / 1000};
}

std::optional<DateTime> NtpDatagram::Answer() const {
  // A transmit time of zero is refused, as Time would make it a date in 2036.
  const bool isAnswer = Mode() == NtpMode::Server && Stratum() >= 1 && Stratum() <= 15 && Read(Transmit) != 0;
  return isAnswer ? std::optional(Time(Transmit)) : std::nullopt;
}
