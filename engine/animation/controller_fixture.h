/*
 * Reads controllers straight from JSON text, with a map of clips standing in for asset files.
 * Clips go in through Add first; Read then parses the text and fills a controller, and the reader
 * comes back to FindAsset for the clips it names.
 */
#pragma once
// Controllers for tests and benchmarks, from texts that name clips by their names alone.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>

#include "animation/controller_data.h"
#include "animation/model_clips.h"
#include "authored/field_reader.h"
#include "authored/node_text.h"
#include "render/gltf_reader.h"

class ControllerFixture : public FieldReader {
 public:
  void Add(const Handle<AnimationClip>& clip) { Clips[clip->Name()] = clip; }

  static std::vector<Handle<AnimationClip>> DollClips() {
    std::vector<Handle<AnimationClip>> all;
    // The path is relative, so the working directory must contain assets. The order of the files
    // is unspecified; pick clips by name, not by index.
    for (const auto& entry : std::filesystem::directory_iterator("assets/clips/doll")) {
      std::ifstream file(entry.path(), std::ios::binary);
      std::ranges::copy(MakeModelClips(ReadGltf(Bytes(std::istreambuf_iterator<char>(file), {}))),
                        std::back_inserter(all));
    }
    return all;
  }

  // Text that cannot be parsed throws with the first mistake. Mistakes in the controller's own
  // Mistakes list do not throw; a test has to look there itself.
  Handle<AuthoredController> Read(std::string_view text) {
    Mistakes mistakes;
    const std::optional<Node> node = ParseAuthored(text, "test.controller.json", mistakes);
    if (!node) throw FormatError(mistakes.Lines()[0]);
    const Handle<AuthoredController> controller = MakeAsset<AuthoredController>();
    ReadAsset(*node, *controller);
    return controller;
  }

  // One that has nothing but this clip.
  Handle<AuthoredController> Playing(const Handle<AnimationClip>& clip) {
    Clips["only"] = clip;
    return Read(R"({ "layers": [ { "name": "Base", "start": "Play", "states": { "Play": { "clip": "only" } } } ] })");
  }

  std::map<std::string, Handle<AnimationClip>> Clips;

 protected:
  // A name that was not added throws std::out_of_range.
  Object* FindAsset(const Node& path, const ReferenceKind&) override {
    return Clips.at(std::string(path.Text())).Get();
  }
  std::string AssetKey(const Node& path, const AssetReferenceKind&) override { return std::string(path.Text()); }
};
