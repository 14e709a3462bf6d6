// Clips: those of model files as NAME.glb#CLIP, and those written by hand in NAME.clip.json.
#include <cstring>
#include <nlohmann/json.hpp>

#include "animation/clip_text.h"
#include "animation/packed_clip.h"
#include "render/gltf_reader.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr const char* ClipType = "Vantor.Engine.AnimationClip";

// Only the names are needed here: the binary part stays unread.
std::vector<DeclaredAsset> DeclareClips(SourceFile& file) {
  std::vector<DeclaredAsset> clips;
  uint32_t size = 0;
  const ByteView data = file.Data();
  if (data.size() >= 20) std::memcpy(&size, &data[12], sizeof size);
  if (size + 20 > data.size()) return clips;
  const nlohmann::json model = nlohmann::json::parse(AsText(data.subspan(20, size)), nullptr, false);
  if (!model.is_object() || !model.contains("animations")) return clips;
  for (const auto& clip : model["animations"]) clips.push_back({ClipType, clip.value("name", "")});
  return clips;
}

// An event must find at least one component in the program that answers it.
void CheckEvents(SourceFile& file, const ClipSource& clip) {
  const std::vector<const TypeInfo*> types = Types::All();
  for (const ClipEvent& event : clip.Events)
    if (std::none_of(types.begin(), types.end(), [&](auto* type) { return type->FindMethod(event.Operation); }))
      file.Mistake(
          1, "nothing answers to \"" + event.Operation + "\", which an event of the clip " + clip.Name + " calls");
}

const SourceKind s_modelClips({.Suffix = ".glb",
                               .Types = {},
                               .Declare = &DeclareClips,
                               .Compile =
                                   [](SourceFile& file) {
                                     if (DeclareClips(file).empty()) return;
                                     const GltfModel model = ReadGltf(file.Data());
                                     for (const GltfClip& from : model.Clips) {
                                       const ClipSource clip = ReadModelClip(model, from);
                                       CheckEvents(file, clip);
                                       file.Add(ClipType, PackClip(clip), {}, clip.Name);
                                     }
                                   },
                               .HasFullPath = true});

const SourceKind s_writtenClips({.Suffix = ".clip.json",
                                 .Types = {ClipType},
                                 .Compile =
                                     [](SourceFile& file) {
                                       const std::optional<Node> text = file.Authored();
                                       if (!text) return;
                                       Mistakes mistakes;
                                       const ClipSource clip = ReadClipText(*text, mistakes);
                                       file.Mistake(mistakes);
                                       CheckEvents(file, clip);
                                       file.Add(ClipType, PackClip(clip));
                                     },
                                 .StatesId = true});
}  // namespace
