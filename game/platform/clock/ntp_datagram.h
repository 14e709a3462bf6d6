#pragma once
// The 48 bytes that ask a time server for the time, and its answer.
#include <array>
#include <cstdint>
#include <optional>

#include "object/bytes.h"
#include "object/date_time.h"

enum class NtpMode { Client = 3, Server = 4 };

class NtpDatagram {
 public:
  static constexpr size_t Size = 48;
  enum Timestamp : size_t { Originate = 24, Receive = 32, Transmit = 40 };  // where the times stand

  // A question. `mark` stands where its time would: only who has read the question can return it.
  explicit NtpDatagram(uint64_t mark);
  explicit NtpDatagram(ByteView received);  // throws ArgumentError for another length

  ByteView Bytes() const { return _bytes; }
  NtpMode Mode() const { return NtpMode(_bytes[0] & 7); }
  int Stratum() const { return _bytes[1]; }  // steps from a reference clock: 1 to 15
  uint64_t Read(Timestamp place) const;      // seconds since 1900 and their fraction, 32 bits each
  DateTime Time(Timestamp place) const;      // whole milliseconds, between 1968 and 2104

  // The time that the server tells; none when it is no answer that can be used.
  std::optional<DateTime> Answer() const;

 private:
  std::array<uint8_t, Size> _bytes{};
};
