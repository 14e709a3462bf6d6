// Clips: those of model files as NAME.glb#CLIP, and those written by hand in NAME.clip.json.
#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>

#include "animation/clip_text.h"
#include "animation/packed_clip.h"
#include "render/gltf_reader.h"
#include "tools/asset_compiler/model_text.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr const char* ClipType = "Vantor.Engine.AnimationClip";

std::vector<DeclaredAsset> DeclareClips(SourceFile& file) {
  std::vector<DeclaredAsset> clips;
  const nlohmann::json model = nlohmann::json::parse(ModelText(file.Data()), nullptr, false);
  if (!model.is_object() || !model.contains("animations")) return clips;
  for (const auto& clip : model["animations"]) clips.push_back({ClipType, clip.value("name", "")});
  return clips;
}

// An event must find at least one component in the program that answers it.
void CheckOperation(SourceFile& file, int line, std::string_view operation, const std::string& clip) {
  file.UsesMethod(operation);
  const std::vector<const TypeInfo*> types = Types::All();
  if (std::none_of(types.begin(), types.end(), [&](const TypeInfo* type) { return type->FindMethod(operation); }))
    file.Mistake(line, "nothing answers to \"" + std::string(operation) + "\", which an event of " + clip + " calls");
}

constexpr std::pair<const char*, ClipTarget::Kind> Poses[] = {
    {"position", ClipTarget::Position}, {"rotation", ClipTarget::Rotation}, {"scale", ClipTarget::Scale}};

// The clips that a player or a controller names, by their keys.
void CollectClips(const Node& part, std::set<std::string>& keys) {
  for (const Node& item : part.Items()) CollectClips(item, keys);
  for (const Node::Entry& entry : part.Entries()) {
    if (entry.Key == "clip" || entry.Key == "Default") keys.emplace(entry.Value.Text());
    if (entry.Key == "Clips")
      for (const Node& clip : entry.Value.Items()) keys.emplace(clip.Text());
    if (entry.Key == "clips")
      for (const Node::Entry& clip : entry.Value.Entries()) keys.emplace(clip.Value.Text());
    CollectClips(entry.Value, keys);
  }
}

bool IsSame(const Node& a, const Node& b) {
  return std::ranges::equal(a.Items(), b.Items(), {}, &Node::Number, &Node::Number);
}

// A clip says where its own object stands, whatever the data of that object say. A placed one would leave its place.
void CheckPose(SourceFile& file, const Node& object, bool isPlaced) {
  const Node* components = object.Find("components");
  if (!components) return;
  for (const Node::Entry& component : components->Entries()) {
    const std::string type = component.Key.substr(0, component.Key.find(':'));
    std::set<std::string> keys;
    if (type == "ClipPlayer") CollectClips(component.Value, keys);
    if (const Node* controller = type == "Animator" ? component.Value.Find("Controller") : nullptr)
      if (const auto text = file.AuthoredOf(std::string(controller->Text()) + ".controller.json"))
        CollectClips(*text, keys);
    for (const std::string& key : keys) {
      const std::optional<Node> clip = file.AuthoredOf(key + ".clip.json");
      const Node* tracks = clip ? clip->Find("tracks") : nullptr;
      const Node* own = tracks ? tracks->Find("") : nullptr;
      for (const auto& [name, kind] : Poses) {
        const Node* track = own ? own->Find(name) : nullptr;
        const Node* authored = object.Find(name);
        if (!track || (!isPlaced && !authored)) continue;
        if (isPlaced)
          file.Mistake(component.Value,
                       "the clip " + key + " sets the " + name +
                           " of what is placed here, which would leave its place: let it move a child");
        else if (std::ranges::none_of(track->Entries(), [&](auto& at) { return IsSame(at.Value, *authored); }))
          file.Mistake(*authored, std::string(name) + ": the clip " + key + " sets another one: let it move a child");
      }
    }
  }
}
const ObjectCheck s_poses(&CheckPose);

void CompileModelClips(SourceFile& file) {
  if (DeclareClips(file).empty()) return;
  const GltfModel model = ReadGltf(file.Data());
  for (const GltfClip& from : model.Clips) {
    const ClipSource clip = ReadModelClip(model, from);
    for (const ClipEvent& event : clip.Events) CheckOperation(file, 1, event.Operation, "the clip " + clip.Name);
    for (const KeyTrack& track : clip.Tracks)
      for (const auto& [name, kind] : Poses)
        if (track.Target.Path.empty() && track.Target.What == kind)
          file.Mistake(1, "the clip " + clip.Name + " sets the " + name +
                              " of the model's root, which would leave its place: let it move a node below");
    file.Add(ClipType, PackClip(clip), {}, clip.Name);
  }
}

void CompileWrittenClip(SourceFile& file) {
  const std::optional<Node> text = file.Authored();
  if (!text) return;
  Mistakes mistakes;
  const ClipSource clip = ReadClipText(*text, mistakes);
  file.Mistake(mistakes);
  for (const KeyTrack& track : clip.Tracks)
    if (const TypeInfo* driven = Types::Find(track.Target.Component)) file.Uses(*driven);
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
