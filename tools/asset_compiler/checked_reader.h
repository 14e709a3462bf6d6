#pragma once
// Reads authored data to check it, and writes into it what the game needs: numbers of held assets, GUIDs of others.
#include "authored/object_builder.h"
#include "tools/asset_compiler/source_kind.h"

class CheckedReader : public ObjectBuilder {
 public:
  explicit CheckedReader(SourceFile& file) : _file(file) {}

  // "props/mug/mug.glb#Mug" becomes "#3". Anything but a text, and what is not there, is told.
  void Hold(Node& key, const std::string& expected, const SourceFile::Fits& fits);
  std::vector<AssetIdentity> Held;

 protected:
  Object* FindAsset(const Node& path, const ReferenceKind& wanted) override;
  std::string AssetKey(const Node& path, const AssetReferenceKind& wanted) override;
  void Mistake(const Node& where, std::string text) override { _file.Mistake(where, std::move(text)); }
  void Uses(const TypeInfo& type) override { _file.Uses(type); }

 private:
  std::optional<AssetIdentity> Find(const Node& key, const std::string& expected, const SourceFile::Fits& fits);
  Object* Shown(std::string_view number);
  SourceFile& _file;
  std::vector<Handle<Asset>> _shown;  // for each that is held, what authoring hooks see
};
