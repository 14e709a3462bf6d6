#include "tools/asset_compiler/checked_reader.h"

#include <algorithm>

#include "assets/packed_reader.h"

namespace {
// In the place where it was written, for messages that are still to come.
void Replace(const Node& key, std::string text) {
  Node& written = const_cast<Node&>(key);  // part of the tree that the caller gave to be compiled
  Node replaced(std::move(text));
  replaced.SetPlace(written);
  written = std::move(replaced);
}
}  // namespace

std::optional<AssetIdentity> CheckedReader::Find(const Node& key, const std::string& expected,
                                                 const SourceFile::Fits& fits) {
  std::optional<AssetIdentity> found = _file.Find(key.Text(), fits);
  if (found) return found;
  const std::string other = _file.Describe(key.Text());
  Complain(key, other.empty() ? "there is no asset " + key.Shown()
                              : "expected " + expected + ", " + key.Shown() + " is " + other);
  return std::nullopt;
}

void CheckedReader::Hold(Node& key, const std::string& expected, const SourceFile::Fits& fits) {
  if (key.Text().starts_with('#')) return;  // read a second time
  const std::optional<AssetIdentity> found = Find(key, expected, fits);
  if (!found) return;
  const auto place = std::find(Held.begin(), Held.end(), *found);
  Replace(key, HeldNumber(size_t(place - Held.begin())));
  if (place == Held.end()) Held.push_back(*found);
}

Object* CheckedReader::Shown(std::string_view number) {
  for (size_t i = _shown.size(); i < Held.size(); ++i) _shown.push_back(_file.Show(Held[i]));
  for (size_t i = 0; i < Held.size(); ++i)
    if (number == HeldNumber(i)) return _shown[i].Get();
  return nullptr;
}

Object* CheckedReader::FindAsset(const Node& path, const ReferenceKind& wanted) {
  Hold(const_cast<Node&>(path), wanted.Expected(), [&](const TypeInfo& type) { return wanted.Accepts(type); });
  return Shown(path.Text());
}

std::string CheckedReader::AssetKey(const Node& path, const AssetReferenceKind& wanted) {
  const auto found = Find(path, wanted.Expected(), [&](const TypeInfo& type) { return wanted.Accepts(type); });
  if (!found) return {};
  Replace(path, found->Id.Digits());
  return found->Id.Digits();
}
