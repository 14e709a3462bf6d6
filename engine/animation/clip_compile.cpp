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
void CheckOperation(SourceFile& file, int line, std::string_view operation, const std::string& clip) {
  const std::vector<const TypeInfo*> types = Types::All();
  if (std::none_of(types.begin(), types.end(), [&](const TypeInfo* type) { return type->FindMethod(operation); }))
    file.Mistake(line, "nothing answers to \"" + std::string(operation) + "\", which an event of " + clip + " calls");
}

void CompileModelClips(SourceFile& file) {
  if (DeclareClips(file).empty()) return;
  const GltfModel model = ReadGltf(file.Data());
  for (const GltfClip& from : model.Clips) {
    const ClipSource clip = ReadModelClip(model, from);
    for (const ClipEvent& event : clip.Events) CheckOperation(file, 1, event.Operation, "the clip " + clip.Name);
    file.Add(ClipType, PackClip(clip), {}, clip.Name);
  }
}

void CompileWrittenClip(SourceFile& file) {
  const std::optional<Node> text = file.Authored();
  if (!text) return;
  Mistakes mistakes;
  const ClipSource clip = ReadClipText(*text, mistakes);
  file.Mistake(mistakes);
  if (const Node* events = text->Find("events"))
    for (const Node& event : events->Items())
      if (const Node* call = event.Find("call")) CheckOperation(file, call->Line(), call->Text(), "this clip");
  file.Add(ClipType, PackClip(clip));
}

const SourceKind s_modelClips(
    {.Suffix = ".glb", .Types = {}, .Declare = &DeclareClips, .Compile = &CompileModelClips, .HasFullPath = true});
const SourceKind s_writtenClips(
    {.Suffix = ".clip.json", .Types = {ClipType}, .Compile = &CompileWrittenClip, .StatesId = true});
}  // namespace
