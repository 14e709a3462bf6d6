#include "assets/packed_reader.h"

#include <charconv>

std::string HeldNumber(size_t number) { return '#' + std::to_string(number); }

Object* PackedReader::FindAsset(const Node& number, const ReferenceKind&) {
  const std::string_view text = number.Text();
  size_t place = _held.size();
  if (text.starts_with('#')) std::from_chars(text.data() + 1, text.data() + text.size(), place);
  if (place < _held.size()) return _held[place].Get();
  Mistake(number, "there is no held asset " + std::string(text));
  return nullptr;
}
