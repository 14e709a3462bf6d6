#pragma once
#include <cstring>

#include "object/bytes.h"

// The JSON of a .glb file, for kinds that need only names in each run: its binary part stays unread. Empty if the file
// is cut short.
inline std::string_view ModelText(ByteView model) {
  constexpr size_t SizeAt = 12, TextAt = 20;
  if (model.size() < TextAt) return {};
  uint32_t size = 0;
  std::memcpy(&size, &model[SizeAt], sizeof size);
  return size <= model.size() - TextAt ? AsText(model.subspan(TextAt, size)) : std::string_view();
}
