/*
 * Small records, each with one peculiarity for the serializers: a member that goes one way, a
 * constructor with an argument, or calls around reading and writing.
 */
#pragma once
#include <cstdint>
#include <optional>
#include <string>

struct OneWay {
  int32_t Both = 1;
  int32_t WrittenValue = 2;
  void SetWritten(int32_t value);  // an old file's key, which is written no more
  int32_t Read() const { return 3; }
};

class MadeLate {
 public:
  MadeLate() = default;
  explicit MadeLate(int32_t size);
  std::optional<std::string> Color = "red";
  int32_t Size() const { return _size; }
  // Comes from the constructor unless SetWeight replaces it later.
  int32_t Weight() const { return _weight; }
  void SetWeight(int32_t weight) { _weight = weight; }

 private:
  int32_t _size = 0, _weight = 0;
};

struct Told {
  // Mutable, since the call before writing is const and still leaves its mark.
  mutable std::string Calls;
  void OnBeforeSerialize() const { Calls += " written"; }
  void OnAfterDeserialize() { Calls += " read"; }
};
