#pragma once
// A few assets in a folder of their own, packed as the asset compiler packs them.
#include <filesystem>

#include "assets/assets.h"
#include "assets/catalogue.h"
#include "authored/node_text.h"
#include "data/crypto.h"
#include "data/files.h"
#include "loop/frame_loop.h"
#include "loop/session.h"

class AssetFixture {
 public:
  // References in `text` are "#0", "#1"...: places in `held`, a list of paths that were added or will be.
  template <class T>
  void Add(std::string path, std::string_view text, const std::vector<std::pair<std::string, std::string>>& held = {}) {
    AddAs(std::string(Types::Of(typeid(T)).FullName()), std::move(path), text, held);
  }
  void AddAs(std::string kind, std::string path, std::string_view text,
             const std::vector<std::pair<std::string, std::string>>& held = {}) {
    Mistakes mistakes;
    const std::optional<Node> node = ParseAuthored(text, path, mistakes);
    if (!node) throw FormatError(mistakes.Lines()[0]);
    PackedAsset& added = Put(std::move(path), std::move(kind), node->Pack());
    for (const auto& [heldPath, type] : held) added.Held.push_back({GuidOfPath(heldPath), type});
  }
  // A file that reaches the game as it is: a configuration, a table of texts.
  void AddData(std::string path, std::string_view text) {
    Put(std::move(path), "Vantor.Engine.DataAsset", {text.begin(), text.end()});
  }
  template <class T>
  void AddPacked(std::string path, const Bytes& data) {  // of a type with a format of its own
    Put(std::move(path), std::string(Types::Of(typeid(T)).FullName()), data);
  }

  void Use(const std::vector<std::string>& scenes = {}) {
    ContainerWriter::Write(Folder + "/" + _index.Name, _index, {_contents.begin(), _contents.end()});
    Catalogue::Write(Folder, {{_index, "", Provider}}, scenes);
    Files::UsePackaged(Folder);
  }

  AssetFixture() {
    std::string folder = (std::filesystem::temp_directory_path() / "assets-XXXXXX").string();
    Folder = mkdtemp(folder.data());
  }
  ~AssetFixture() { std::filesystem::remove_all(Folder); }
  std::string Folder, Provider;  // Provider: of the bundle, set before Use

  static void Frame(int count = 1) {
    for (int i = 0; i < count; ++i) FrameLoop::RunFrame(1 / 60.0f);
  }

 private:
  PackedAsset& Put(std::string path, std::string type, const Bytes& data) {
    PackedAsset& added = _index.Assets.emplace_back();
    added.Identity = {GuidOfPath(path), std::move(type)};
    added.Path = std::move(path);
    added.Size = data.size();
    _contents.push_back(ContainerWriter::Deflate(data));
    return added;
  }

  ContainerIndex _index{.Name = "test_assets_all.bundle"};
  std::vector<Bytes> _contents;
};
