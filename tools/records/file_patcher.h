#pragma once
// Replaces values in saved files without reading the records around them.
//
//   MessagePackFilePatcher::Replace(folder, std::string("MugRed"), std::string("MugBlue"));
#include "game/serialization/serializer.h"

namespace MessagePackFilePatcher {
// In a file, or in all files directly inside a folder; each is whole at any time, and keeps a true checksum if it has
// one. One that is damaged stays as it is. An occurrence that begins inside another's failed start is not found: 1 2 in
// 1 1 2.
void Replace(const std::string& path, ByteView oldValue, ByteView newValue);

template <class T>
void Replace(const std::string& path, const T& oldValue, const T& newValue) {
  const MessagePackSerializer serializer;
  const Bytes newBytes = serializer.ToBytes(newValue), oldBytes = serializer.ToBytes(oldValue);
  Replace(path, ByteView(oldBytes), ByteView(newBytes));
}
}  // namespace MessagePackFilePatcher
